import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';

/** Marks a navigation that follows a link to the brand's sites. */
export const FROM_LINK = 'link';

/** Such a link never fails visibly: where the app has no page for it, the menu opens. */
export const menuForLink: CanActivateFn = () => {
  const router = inject(Router);
  return router.currentNavigation()?.extras.info !== FROM_LINK || router.parseUrl('/menu');
};
