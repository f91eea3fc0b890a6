/*
 * Runs the nutritional info component against a faked ordering service and checks the markup it
 * renders. The helper sets up the chain-wide menu, the fake and the component; each test then
 * selects stores through the app state, as the base class follows that state and no input. What is
 * checked covers the icons put into the texts, the fallback to the chain's notices and the number
 * of requests.
 */
import { TestBed } from '@angular/core/testing';
import { RouterModule } from '@angular/router';
import { facadeProviders } from '../../../testing/facade-providers';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { DisclaimerList } from '../../core/models/menu/disclaimer-list';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { Restaurant } from '../../core/models/stores/restaurant';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { CustomNutritionalInfoComponent } from './custom-nutritional-info-component';

/**
 * The group name has to be the one the base class looks for, or the notice gets no icon.
 */
const notice = (code: string, disclaimer: string, description = 'Salt') => ({
  code,
  disclaimer,
  images: [{ groupname: 'desktop-disclaimer', url: '/salt.webp', description }],
});

/**
 * Takes the notices by menu id; an id without an entry answers with an empty list.
 */
async function show(lists: Record<number, object[]>) {
  settingsStore.globalMenuId = 1000;
  TestBed.configureTestingModule({
    imports: [RouterModule.forRoot([])],
    providers: [...facadeProviders, provideInterfaceKit()],
  });
  const disclaimers = vi.fn(async (id: number) => new DisclaimerList({ disclaimers: lists[id] ?? [] }));
  // The override has to precede createComponent, since the component injects the service while it
  // is built.
  TestBed.overrideProvider(OloOrderingService, { useValue: { disclaimers } });
  const fixture = TestBed.createComponent(CustomNutritionalInfoComponent);
  // The notices arrive through promises, so the page is drawn again only once those have settled.
  const select = async (id: number) => {
    TestBed.inject(AppStateActions).dispatch('SET_LOCATION', new Restaurant({ id }));
    await fixture.whenStable();
    fixture.detectChanges();
  };
  fixture.detectChanges();
  return { select, disclaimers, page: fixture.nativeElement as HTMLElement };
}

it('puts an icon wherever the code stands, and lets no markup out of its description', async () => {
  // "**" is no valid pattern, so this also covers the way in which such a code is taken literally.
  // It stands twice in the text, hence two icons.
  const { select, page } = await show({ 1: [notice('**', '** Salty. Very **.', 'Salt" onerror="alert(1)')] });
  await select(1);
  const icons = [...page.querySelectorAll('img')];
  // The quotes are escaped in the markup and come back when it is parsed, so the alt text equals
  // the raw description.
  expect(icons.map(({ alt }) => alt)).toEqual(Array(2).fill('Salt" onerror="alert(1)'));
  expect(icons.some((icon) => icon.hasAttribute('onerror'))).toBe(false);
  expect(page.querySelectorAll('a')).toHaveLength(1);
});

it("shows the chain's notices for a store that has none, and reads a store's only once", async () => {
  const { select, disclaimers, page } = await show({ 1000: [notice('', 'For everyone')] });
  await select(2);
  // The same id again must not lead to a second load.
  await select(2);
  expect(page.textContent).toContain('For everyone');
  // Each call holds one id, so flattening gives the ids asked for. The chain's own id is among
  // them and is filtered out.
  expect(disclaimers.mock.calls.flat().filter((id) => id === 2)).toHaveLength(1);
});
