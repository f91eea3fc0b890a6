/*
 * Shows one of three views in a dialog: the list of cards, the form for a new one, or the question
 * whether to remove one. Cards and the preferred card stream in from the app state, while an
 * approved new card arrives through the iframe service. Every way out ends in `dismissModal`,
 * whose argument tells the opener what to do; no argument means nothing to do. Loading the form
 * hangs on a single timer, which each change of view cancels first.
 */
import {
  type AfterViewInit,
  Component,
  DestroyRef,
  ElementRef,
  Input,
  type OnDestroy,
  type OnInit,
  ViewChild,
  inject,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { ParPaymentCard } from '../../../core/models/loyalty/par-payment-card';
import { AppStateActions } from '../../../core/state/actions/app-state-actions';
import { LocalAppStateSelectors } from '../../../core/state/local-app-state-selectors';
import { DialogHeadComponent } from '../../../ui/dialog/dialog-head-component';
import { SvgIconComponent } from '../../../ui/icon/svg-icon-component';
import { ParPaymentModalView } from '../modal-views';
import { ParIframeService } from './par-iframe-service';
import { ParPaymentCardEvent, ParPaymentCardEventType } from './par-payment-card-event';

/** The frame stands in the page by then. */
const FRAME_TIME = 10;
/** A dialog that opens with the form lets its own movement end first. */
const OPENING_TIME = 1500;

/**
 * The guest's cards for paying by scan code: choose one, add one, remove one. It asks the card service for nothing; it closes
 * with what the guest wants, and the page that opened it does it.
 */
@Component({
  selector: 'app-custom-manage-par-payments',
  imports: [DialogHeadComponent, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-manage-par-payments-component.html',
  styleUrls: ['../dialog-views.scss', './custom-manage-par-payments-component.scss'],
})
export class CustomManageParPaymentsComponent implements OnInit, AfterViewInit, OnDestroy {
  private readonly appStateActions = inject(AppStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly translateService = inject(TranslateService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly parIframeService = inject(ParIframeService);

  /**
   * The opener sets the first view; afterwards `show` keeps the current one here.
   */
  @Input() currentSlideIndex = ParPaymentModalView.PAYMENT_SELECTION;
  @ViewChild('creditCardFormIframe') creditCardFormIframe?: ElementRef<HTMLIFrameElement>;

  paymentCards: ParPaymentCard[] = [];
  /** The card to pay with. */
  selectedCardToUpdate?: ParPaymentCard | null;
  selectedCardToRemove?: ParPaymentCard;

  protected readonly views = ParPaymentModalView;
  /** Where the view came from; the first one doesn't slide. */
  protected slide: 'from-left' | 'from-right' | '' = '';
  @ViewChild(DialogHeadComponent) private readonly head?: DialogHeadComponent;
  /**
   * Serves both waits, the opening and the frame, so at most one load is pending.
   */
  private formTimer?: ReturnType<typeof setTimeout>;

  ngOnInit(): void {
    const { parPaymentCards, preferredCard } = this.localAppStateSelectors;
    parPaymentCards.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((cards) => (this.paymentCards = cards));
    // A new value from the state replaces a choice that the guest hasn't confirmed yet.
    preferredCard.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((card) => (this.selectedCardToUpdate = card));
    this.parIframeService.paymentResponse$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((event) => {
      if (event?.type !== ParPaymentCardEventType.CardAdded) return;
      // Cleaning up sends null through this same stream, so the handler runs again inside itself
      // and returns at the type check. `event` still holds the approval for the dialog's result.
      this.parIframeService.cleanup();
      this.dismissModal(event);
    });
  }

  ngAfterViewInit(): void {
    if (this.currentSlideIndex !== ParPaymentModalView.ADD_NEW_CARD) return;
    // `show` then finds the view already open and changes nothing, so the form starts to load
    // after 1500 + 10 ms.
    this.formTimer = setTimeout(() => this.navigateToNewCardAddition(), OPENING_TIME);
  }

  ngOnDestroy(): void {
    clearTimeout(this.formTimer);
    // The service outlives the dialog: its listeners and timers would go on without this.
    this.parIframeService.cleanup();
  }

  navigateToNewCardAddition(): void {
    this.show(ParPaymentModalView.ADD_NEW_CARD);
    // Must follow `show`, which clears this timer.
    this.formTimer = setTimeout(() => void this.initializePaymentIframe(), FRAME_TIME);
  }

  navigateToPaymentSelection(): void {
    // Also makes the service drop a form that is still being fetched.
    this.parIframeService.cleanup();
    this.show(ParPaymentModalView.PAYMENT_SELECTION);
  }

  navigateToRemoveCardModal(card: ParPaymentCard): void {
    this.selectedCardToRemove = card;
    this.show(ParPaymentModalView.REMOVE_CARD);
  }

  selectCard(card: ParPaymentCard): void {
    // A tap on an expired card leaves the earlier choice in place.
    if (!card.isExpired()) this.selectedCardToUpdate = card;
  }

  updatePreferredCard(): void {
    if (this.selectedCardToUpdate) this.dismissModal(ParPaymentCardEvent.cardToUpdate(this.selectedCardToUpdate));
  }

  removePaymentCard(): void {
    if (this.selectedCardToRemove) this.dismissModal(ParPaymentCardEvent.cardToRemove(this.selectedCardToRemove));
  }

  async initializePaymentIframe(): Promise<void> {
    const frame = this.creditCardFormIframe?.nativeElement;
    try {
      await this.parIframeService.initializeIframe(frame);
    } catch (failure) {
      // With no frame at all both sides are undefined, so that failure still gets its alert.
      if (frame !== this.creditCardFormIframe?.nativeElement) return; // the guest has gone back already
      this.navigateToPaymentSelection();
      this.dismissModal();
      const text = 'Loyalty_Info.scan_receipt.select_payment.errors.modalPresent';
      this.appStateActions.openAlertModalWith('OOPS! Something went wrong', this.translateService.instant(text));
      // The timer's caller doesn't await this, so the failure surfaces as an unhandled rejection
      // after the guest has seen the alert.
      throw failure;
    }
  }

  dismissModal(result?: ParPaymentCardEvent): void {
    void this.host.closest('ion-modal')?.dismiss(result);
  }

  private show(view: ParPaymentModalView): void {
    // Comes before the early return: a guest who leaves the form view within the opening time must
    // not have the form loaded afterwards.
    clearTimeout(this.formTimer);
    if (view === this.currentSlideIndex) return;
    // The order of the enum's values decides the side: a greater view comes in from the right, a
    // smaller one from the left.
    this.slide = view > this.currentSlideIndex ? 'from-right' : 'from-left';
    this.currentSlideIndex = view;
    // Waits for the current task to end, so that the new view can be drawn before its head takes
    // the focus.
    setTimeout(() => this.head?.focus());
  }
}
