import { Injectable } from '@angular/core';
import { CachingInterceptor } from './caching-interceptor';

/** The brand's place in the chain; it works on the brand's cache. */
@Injectable({ providedIn: 'root' })
export class CustomCachingInterceptor extends CachingInterceptor {}
