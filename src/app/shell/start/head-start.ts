import textTable from '../../../assets/i18n/en.json' with { loader: 'file' };
import { askForMenuEarly } from '../../api/request/early-menu';

// The first lines that run. What the first screen needs is on its way while the rest of the app gets ready.
askForMenuEarly();

/** The English texts. As data they need no compiling, and every screen waits for them. */
export const texts: Promise<Record<string, any>> = load(textTable as unknown as string).catch(() =>
  load(textTable as unknown as string),
);

async function load(address: string): Promise<Record<string, any>> {
  const answer = await fetch(address);
  if (!answer.ok) throw new Error(`The texts could not be loaded (${answer.status})`);
  return answer.json();
}
