/** An answer that was asked for while the app was still loading. */
export interface EarlyAnswer {
  url: string;
  answer: Promise<Response>;
}

declare global {
  interface Window {
    earlyMenu?: EarlyAnswer;
  }
}

/** Hands the early answer to the request that would ask the same; once, since later calls want news. */
export function takeEarlyMenu(url: string): Promise<Response> | null {
  const early = window.earlyMenu;
  if (early?.url !== url) return null;
  delete window.earlyMenu;
  return early.answer;
}
