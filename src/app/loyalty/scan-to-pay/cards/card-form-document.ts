const STYLE_ID = 'custom-payment-styles';

/** The brand's colours in plain values: our design tokens don't reach into the form. */
const STYLES = `
  body { margin: 16px; background: #fbf6f1; }
  #payment-form { padding: 16px; border-radius: 30px 30px 16px 16px; background: #fff; }
  #payment-form #frame_card_details { height: 410px; }
  #buttonSubmit {
    position: fixed; bottom: 16px; left: 16px; width: calc(100% - 32px); height: 52px;
    border: 0; border-radius: 25px 25px 14px 14px; background: #c4163a; color: #fff;
    font-size: 16px; font-weight: bold; cursor: pointer; transition: all 0.4s;
  }
  #buttonSubmit:disabled { background: #e6dbd6; color: #6e5966; cursor: not-allowed; }
`;

/** Gives the payment service's form our look. False as long as the document doesn't hold it. */
export function restyleCardForm(form: Document): boolean {
  if (!form.getElementById('payment-form')) return false;
  form.getElementById(STYLE_ID)?.remove();
  const style = form.createElement('style');
  style.id = STYLE_ID;
  style.textContent = STYLES;
  form.head.append(style);
  form.getElementById('buttonSubmit')?.setAttribute('value', 'Add Card');
  return true;
}

/**
 * The address of a form that came as markup. A data address has an origin of its own, so that the form's scripts can't act in
 * our page's name; a sandboxed frame would take their origin from the card processor's frames inside it, too.
 */
export function isolatedCardForm(markup: string, trustedOrigins: string[]): string {
  const form = new DOMParser().parseFromString(markup, 'text/html');
  restyleCardForm(form);
  const script = form.createElement('script');
  script.textContent = `(${goBetween})(${[trustedOrigins, location.origin].map(asCode).join()})`;
  form.body.append(script);
  return `data:text/html;charset=utf-8,${encodeURIComponent(`<!doctype html>${form.documentElement.outerHTML}`)}`;
}

/** Runs inside the form, which we can't reach there: passes on what the processor says, and sets the button as we tell it. */
const goBetween = `(trusted, app) => addEventListener('message', ({ data, origin, source }) => {
  if (source === parent) document.getElementById('buttonSubmit').disabled = data !== true;
  else if (trusted.includes(origin)) parent.postMessage(data, app);
})`;

const asCode = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');
