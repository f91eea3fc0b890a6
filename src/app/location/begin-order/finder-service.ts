import { Injectable } from '@angular/core';
import { CustomFinderService } from './custom-finder-service';

/**
 * The name under which pages inject the brand's service. It is bound here, since the app configuration would bring all of it
 * into the first download.
 */
@Injectable({ providedIn: 'root', useExisting: CustomFinderService })
export abstract class FinderService extends CustomFinderService {}
