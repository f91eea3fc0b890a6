import { HttpBackend, HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import type { Observable } from 'rxjs';

/** Loads the texts of a further language. English comes at the start (`head-start.ts`). */
@Injectable({ providedIn: 'root' })
export class TextTableLoader implements TranslateLoader {
  // Past the interceptors: they stand on services that read texts themselves.
  private readonly http = new HttpClient(inject(HttpBackend));

  getTranslation(language: string): Observable<TranslationObject> {
    return this.http.get<TranslationObject>(`assets/i18n/${language}.json`);
  }
}
