import { settingsStore } from '../../../core/settings/settings-store';
import type { AppState } from '../../../core/state/store/app-state';

type Guest = Pick<AppState, 'authentication' | 'basket' | 'selectedLocation'>;

/**
 * Where the code of a deep link leads this guest: the first row that applies counts, and an unknown code opens the menu.
 * The short codes stand in printed and sent campaigns; the longer ones name a menu's parts between hyphens, after a digit
 * that says which parts they are.
 */
export function deepLinkAddress(code: string, { authentication, basket, selectedLocation }: Guest): string {
  const hasChainMenu = Boolean(settingsStore.globalMenuId);
  const storeMenu = selectedLocation ? address('location', selectedLocation.slug, 'menu') : '/menu';
  const anyStore = selectedLocation ? storeMenu : '/order/finder';
  const [, first, second, third] = code.split('-');

  const rows: [applies: boolean, address: string][] = [
    [code.includes('100001'), storeMenu],
    [code.includes('100002'), authentication ? '/order/my-rewards' : '/account/login'],
    [code.includes('100003'), '/account/signup'],
    [code.includes('100004'), '/account/login'],
    [code.includes('100005') && hasChainMenu, storeMenu],
    [code.includes('100007'), '/order/finder'],
    [code.includes('100008'), basket || selectedLocation ? '/order/my-bag' : '/order/finder'],
    [code.includes('100009'), authentication ? '/account/settings' : '/account/login'],
    [code.includes('1000001'), '/menu'],
    [code.startsWith('2') && hasChainMenu, first ? address('menu', first) : storeMenu],
    [code.startsWith('3') && hasChainMenu, first && second ? address('menu', first, second) : storeMenu],
    [code.startsWith('4'), first ? address('location', first, 'menu', second) : anyStore],
    [code.startsWith('5'), first ? address('location', first, 'menu', second, second && third) : anyStore],
  ];
  return rows.find(([applies]) => applies)?.[1] ?? '/menu';
}

function address(...parts: (string | null | undefined)[]): string {
  return `/${parts.filter(Boolean).join('/')}`;
}
