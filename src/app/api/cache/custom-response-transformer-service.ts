import { Injectable } from '@angular/core';
import { ResponseTransformerService } from './response-transformer-service';

/** Where the brand rewrites answers of its own. */
@Injectable({ providedIn: 'root' })
export class CustomResponseTransformerService extends ResponseTransformerService {}
