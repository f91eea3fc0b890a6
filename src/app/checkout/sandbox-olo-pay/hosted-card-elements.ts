import type { CardElements, CardField, OloPayError, OloPayPaymentMethod } from '../../core/contracts/olo-pay-adapter';

/** What a frame tells of its field. What is typed into it never leaves it. */
interface FieldState {
  focused: boolean;
  empty: boolean;
  invalid: boolean;
  /** The guest has just changed it. */
  typed?: boolean;
}

interface FrameMessage {
  group?: string;
  field?: CardField;
  state?: FieldState;
  /** The answer to a request. */
  request?: number;
  paymentMethod?: OloPayPaymentMethod;
  error?: OloPayError;
}

const TITLES: Record<CardField, string> = {
  number: 'Card number',
  expiry: 'Expiration date',
  cvc: 'Security code',
};
/** A frame that says nothing for so long is not there. */
const PATIENCE = 20_000;
const UNREACHABLE: OloPayError = {
  type: 'api_connection_error',
  message: 'We could not reach the card service. Please try again.',
};

/**
 * The sandbox's fields for a card, each in a frame. We talk to the frames by messages: only their origin hears ours, and only
 * the frames made here are heard.
 */
export class HostedCardElements implements CardElements {
  /** Tells the frames which of them belong to one card. */
  private readonly group = Math.random().toString(36).slice(2);
  private readonly frames = new Map<CardField, HTMLIFrameElement>();
  private readonly answers = new Map<number, (answer: OloPayPaymentMethod | OloPayError) => void>();
  private readonly waiting = new Set<CardField>();
  private requests = 0;

  constructor(
    private readonly origin: string,
    private readonly environment: string,
  ) {}

  mount(holders: Record<CardField, HTMLElement | null>): void {
    window.addEventListener('message', this.hear);
    for (const [field, holder] of Object.entries(holders) as [CardField, HTMLElement | null][]) {
      if (!holder) continue;
      const frame = document.createElement('iframe');
      const query = new URLSearchParams({ field, group: this.group, env: this.environment });
      frame.src = `${this.origin}/pay/card-field?${query}`;
      frame.title = TITLES[field];
      frame.style.cssText = 'display: block; width: 100%; height: 100%; border: 0;';
      this.waiting.add(field);
      this.frames.set(field, frame);
      holder.append(frame);
    }
  }

  async createPaymentMethod(): Promise<OloPayPaymentMethod | OloPayError | undefined> {
    const frame = this.frames.get('number')?.contentWindow;
    if (!frame) return undefined;
    if (this.waiting.size) return UNREACHABLE;
    const request = ++this.requests;
    return new Promise((resolve) => {
      const timer = setTimeout(() => answer(UNREACHABLE), PATIENCE);
      const answer = (result: OloPayPaymentMethod | OloPayError): void => {
        clearTimeout(timer);
        this.answers.delete(request);
        resolve(result);
      };
      this.answers.set(request, answer);
      frame.postMessage({ group: this.group, request }, this.origin);
    });
  }

  release(): void {
    window.removeEventListener('message', this.hear);
    for (const answer of this.answers.values()) answer(UNREACHABLE);
    for (const frame of this.frames.values()) frame.remove();
    this.frames.clear();
  }

  private readonly hear = ({ origin, source, data }: MessageEvent<FrameMessage>): void => {
    const isOurs = [...this.frames.values()].some(({ contentWindow }) => contentWindow === source);
    if (origin !== this.origin || !isOurs || data?.group !== this.group) return;
    if (data.field && data.state) this.show(data.field, data.state);
    if (data.request) this.answers.get(data.request)?.(data.paymentMethod ?? data.error ?? UNREACHABLE);
  };

  private show(field: CardField, { focused, empty, invalid, typed }: FieldState): void {
    this.waiting.delete(field);
    const holder = this.frames.get(field)?.parentElement;
    holder?.classList.toggle('is-focused', focused);
    holder?.classList.toggle('has-text', !empty);
    holder?.classList.toggle('is-invalid', invalid);
    if (typed) holder?.dispatchEvent(new Event('input', { bubbles: true })); // as from a field of the page
  }
}
