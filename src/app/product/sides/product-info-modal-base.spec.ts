/*
 * Checks what the product details read from a dish once their inputs are set. The details helper
 * turns a plain record into metadata entries, draws the component so that ngOnInit runs, and
 * returns the instance with its fields filled.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { Product } from '../../core/models/menu/product';
import { settingsStore } from '../../core/settings/settings-store';
import { ProductDetailsComponent } from './product-details-component';

/**
 * Puts a backslash before each quote, as in [{\"name\":\"milk\"}], so the tests also cover the
 * step that strips backslashes before parsing.
 */
const escaped = (value: unknown) => JSON.stringify(value).replaceAll('"', '\\"');

function details(metadata: Record<string, string>, more: Partial<Product> = {}): ProductDetailsComponent {
  const entries = Object.entries(metadata).map(([key, value]) => ({ key, value }));
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: {} }] });
  const fixture = TestBed.createComponent(ProductDetailsComponent);
  // The metadata comes last, so nothing in the further fields can replace it.
  fixture.componentRef.setInput('categoryProduct', new Product({ name: 'Soup', ...more, metadata: entries }));
  fixture.componentRef.setInput('imagePath', '/menu/');
  fixture.detectChanges();
  return fixture.componentInstance;
}

it('reads nutrition, allergens, icons and picture of a dish', () => {
  const dialog = details(
    {
      'nutritional-data': escaped([{ label: 'Fat', value: '3 g' }]),
      'flavor-preference-data': escaped([{ key: 'vegan' }]),
    },
    { description: 'Of the day', categoryimagefilename: 'soup.png' },
  );
  expect(dialog.nutrionalData).toEqual([expect.objectContaining({ label: 'Fat', value: '3 g' })]);
  expect(dialog).toMatchObject({
    itemDescription: 'Of the day',
    backgroundImage: '/menu/soup.png',
    allergenList: null,
  });
  expect([dialog.showIcon('vegan'), dialog.showIcon('spicy')]).toEqual([true, false]);
});

it.each([
  [escaped([{ name: 'milk' }]), 'Contains milk.'],
  [escaped([{ name: 'milk' }, { name: 'soy' }]), 'Contains milk and soy.'],
  [escaped([{ name: 'milk' }, { name: 'egg' }, { name: 'soy' }]), 'Contains milk, egg and soy.'],
  ['[{', null],
])('names the allergens of %s', (allergens, sentence) => {
  // Has to be set before the component is drawn, since ngOnInit reads it; these dishes have no
  // picture of their own.
  settingsStore.emptyProductImage = '/blank.png';
  expect(details({ 'allergen-data': allergens })).toMatchObject({
    allergenList: sentence,
    backgroundImage: '/blank.png',
  });
});
