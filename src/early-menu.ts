// Loaded ahead of the app: a guest who comes for the first time wants the menu, so it is asked for while the scripts load.
import './app/api/request/early-menu';
import { environment } from './app/core/settings/environment';

const { apiBaseUrl, apiClientId, globalMenuId, isMobileApp } = environment;
const isMenu = /^\/(menu(\/|$)|$)/.test(location.pathname);

/** Whoever has been here before may have a session or a store: the app itself then knows what to ask for. */
function isStranger(): boolean {
  try {
    return localStorage.getItem('reduxStore') === null;
  } catch {
    return false;
  }
}

if (globalMenuId && !isMobileApp && isMenu && isStranger()) {
  const url = `${apiBaseUrl}/olo/restaurants/${globalMenuId}/menu?quorva=add-restaurant-to-menu&includedisabled=true`;
  const headers = { clientid: apiClientId ?? '', 'Content-Type': 'application/json', 'quorva-platform': 'web' };
  window.earlyMenu = { url, answer: fetch(url, { headers }) };
  window.earlyMenu.answer.catch(() => undefined); // the app asks again
}
