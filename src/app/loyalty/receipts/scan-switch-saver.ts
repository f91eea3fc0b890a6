const QUIET = 500;

/**
 * Keeps the switch for paying by scan code in the guest's profile. Saves go one after the other, so that the state the guest
 * saw last is the one that stays.
 */
export class ScanSwitchSaver {
  private timer?: ReturnType<typeof setTimeout>;
  private turn: Promise<unknown> = Promise.resolve();
  private saves = 0;

  /** `send` saves a state; `onFailure` hears of a failed save unless a newer one has followed. */
  constructor(
    private readonly send: (state: boolean) => Promise<unknown>,
    private readonly onFailure: () => void,
  ) {}

  /** Saves once the guest has stopped switching. */
  saveSoon(state: boolean): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.save(state), QUIET);
  }

  /** Takes the place of a save that still waits. */
  save(state: boolean): void {
    clearTimeout(this.timer);
    const save = ++this.saves;
    this.turn = this.turn
      .then(() => this.send(state))
      .catch(() => {
        if (save === this.saves) this.onFailure();
      });
  }
}
