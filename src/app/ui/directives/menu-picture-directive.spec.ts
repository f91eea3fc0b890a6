/*
 * Checks that a picture that fails to load gives way to the blank one from the settings, with the
 * error event fired by hand.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settingsStore } from '../../core/settings/settings-store';
import { MenuPictureDirective } from './menu-picture-directive';

@Component({ imports: [MenuPictureDirective], template: '<img appMenuPicture alt="" [src]="address" />' })
class TileComponent {
  address = '/media/new.webp';
}

// The settings store is one object that the tests share, so a blank picture left in it would reach
// the next one.
afterEach(() => delete settingsStore.emptyProductImage);

it('shows the blank picture in place of one that the server doesn’t have', () => {
  settingsStore.emptyProductImage = '/blank.jpg';
  const fixture = TestBed.createComponent(TileComponent);
  fixture.detectChanges();
  const picture = (fixture.nativeElement as HTMLElement).querySelector('img')!;
  picture.dispatchEvent(new Event('error'));
  expect(picture.getAttribute('src')).toBe('/blank.jpg');
});
