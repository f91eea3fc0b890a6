import type { SeoService } from './seo-service';

/** A step of the start: from then on every page names its canonical address. */
export function canonicalTagInitializer(seoService: SeoService): () => void {
  return () => void seoService.setupCanonicalTagListener();
}
