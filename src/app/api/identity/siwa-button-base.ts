import { Directive, EventEmitter, Input, type OnInit, Output, inject } from '@angular/core';
import { settingsStore } from '../../core/settings/settings-store';
import { type NativeAppleAnswer, SiwaService, type WebAppleAnswer } from './siwa-service';

type AppleAnswer = WebAppleAnswer | NativeAppleAnswer;

/** What every "Sign in with Apple" button does, whatever it looks like. */
@Directive()
export abstract class SiwaButtonBase implements OnInit {
  protected readonly siwaService = inject(SiwaService);

  /** A key of the text table. */
  @Input() buttonText?: string;
  @Output() readonly appleUser = new EventEmitter<AppleAnswer>();
  /** Also when the guest closes Apple's window. */
  @Output() readonly siwaError = new EventEmitter<unknown>();

  /** Absent until the device has been asked. */
  siwaSupported?: boolean;

  async ngOnInit(): Promise<void> {
    this.siwaSupported = await this.siwaService.initSIWA().catch(() => false); // the other ways to sign in remain
  }

  async appleSignInClick(): Promise<void> {
    try {
      this.emitResponse(
        settingsStore.isMobileApp ? await this.siwaService.nativeSignIn() : await this.siwaService.webSignIn(),
      );
    } catch (failure) {
      this.siwaError.emit(failure);
    }
  }

  protected emitResponse(answer: AppleAnswer | null | undefined): void {
    if (answer) this.appleUser.emit(answer);
  }
}
