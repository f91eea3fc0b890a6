import { Directive } from '@angular/core';
import { NG_VALIDATORS } from '@angular/forms';
import { ZipCodeDirective } from '../../ui/directives/zip-code-directive';

/** Formats postal codes the brand's way: Canadian ones with a blank in the middle. */
@Directive({
  selector: 'input[custom-zip-code]',
  providers: [{ provide: NG_VALIDATORS, useExisting: CustomZipCodeDirective, multi: true }],
})
export class CustomZipCodeDirective extends ZipCodeDirective {
  protected override readonly separator = ' ';
}
