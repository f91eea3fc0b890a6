import { Injectable } from '@angular/core';
import { CmsContent } from '../../core/models/screens/cms-content';
import { TransformerService } from './transformer-service';

/** The brand's transformers: the platform's, and one for the pages and alerts of its content service. */
@Injectable({ providedIn: 'root' })
export class CustomTransformerService extends TransformerService {
  constructor() {
    super();
    this.robotsInDisguise['cmsData'] = (body: { content?: CmsContent[] } | null) =>
      Array.isArray(body?.content) ? new CmsContent(body.content[0]) : body;
  }
}
