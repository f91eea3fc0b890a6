/*
 * Checks that managed content loses what could run, and which link clicks the app takes over from
 * the browser. Both tests go through `show`, which renders one text with a faked router and modal
 * controller and hands back the content together with the fakes.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { CmsDataDirective } from './cms-data-directive';

@Component({ imports: [CmsDataDirective], template: '<div [cmsData]="text"></div>' })
class Page {
  text = '';
}

function show(text: string) {
  const navigateByUrl = vi.fn();
  // Rejects as on a page without an open modal; the directive has to catch that, or the run ends
  // with an unhandled rejection.
  const dismiss = vi.fn().mockRejectedValue('no overlay');
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { navigateByUrl } },
      { provide: ModalController, useValue: { dismiss } },
    ],
  });
  const fixture = TestBed.createComponent(Page);
  fixture.componentInstance.text = text;
  fixture.detectChanges();
  const content: HTMLElement = fixture.nativeElement.querySelector('div');
  return { content, navigateByUrl, dismiss };
}

it('shows managed content without what could run', () => {
  const { content } = show(
    '<b>New</b><script>x()</script><img src="a.png" onerror="x()"><a href="javascript:x()">go</a>',
  );
  expect(content.querySelector('b, img')?.textContent).toBe('New');
  // Angular's sanitizer keeps the link but puts "unsafe:" before its address, so the pattern asks
  // for the quote right before "javascript:".
  expect(content.innerHTML).not.toMatch(/script>|onerror|"javascript:/);
});

it('keeps links inside the app, and leaves phones, mails and other sites to the browser', () => {
  const addresses = [
    '/menu#drinks',
    'tel:+15550100',
    'sms:1',
    'mailto:a@b.c',
    'https://example.com',
    '//example.com/x',
  ];
  const { content, navigateByUrl, dismiss } = show(addresses.map((address) => `<a href="${address}">x</a>`).join(''));
  const taken = [...content.querySelectorAll('a')].map((link) => {
    // It must bubble, since the directive listens on the div around the links, and be cancelable,
    // or `defaultPrevented` would stay false.
    const click = new MouseEvent('click', { bubbles: true, cancelable: true });
    link.dispatchEvent(click);
    const inside = click.defaultPrevented;
    return inside;
  });
  expect(taken).toEqual([true, false, false, false, false, false]);
  expect(navigateByUrl.mock.calls).toEqual([['/menu#drinks']]);
  expect(dismiss).toHaveBeenCalledOnce();
});
