import { CARD_TOKENS } from '../seed/payment.ts';

/**
 * One field of a payment service: number, expiry date or security code. Those of one card find each other in the page around
 * them; asked for a payment method, the number's frame answers with a token that stands for the card.
 */
export const CARD_FIELD = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Card field</title>
    <style>
      @font-face {
        font-family: Figtree; font-weight: 300 900; src: url('/assets/fonts/figtree-latin-wght-normal.woff2') format('woff2');
      }
      html, body { height: 100%; margin: 0; background: transparent; }
      input {
        box-sizing: border-box; width: 100%; height: 100%; padding: 0; border: 0; outline: 0; background: transparent;
        color: #2b1024; font: 600 16px/1.5 Figtree, system-ui, sans-serif;
      }
    </style>
  </head>
  <body>
    <input id="field" inputmode="numeric" aria-required="true" />
    <script>
      const TOKENS = ${JSON.stringify(CARD_TOKENS)};
      const query = new URLSearchParams(location.search);
      const name = query.get('field');
      const group = query.get('group');
      const input = document.getElementById('field');
      const digits = (text) => text.replace(/\\D/g, '');
      const page = query.get('page') || location.origin;
      const tell = (message) => parent.postMessage({ group, ...message }, page);

      function passesChecksum(number) {
        const sum = [...number].reverse().reduce((total, digit, place) => {
          const value = Number(digit) * (place % 2 ? 2 : 1);
          return total + (value > 9 ? value - 9 : value);
        }, 0);
        return number.length >= 13 && sum % 10 === 0;
      }
      function groups(number) {
        const parts = /^3[47]/.test(number) ? [4, 10, 15] : [4, 8, 12, 16, 19];
        return parts.map((end, place) => number.slice(parts[place - 1] || 0, end)).filter(Boolean).join(' ');
      }
      const FIELDS = {
        number: {
          label: 'Card number', autocomplete: 'cc-number', format: (typed) => groups(digits(typed)), valid: passesChecksum,
          code: 'invalid_number', incomplete: 'Your card number is incomplete.', invalid: 'Your card number is invalid.',
        },
        expiry: {
          label: 'Expiration date', autocomplete: 'cc-exp',
          format(typed) {
            const all = digits(typed).replace(/^([2-9])/, '0$1').slice(0, 4);
            return all.length > 2 ? all.slice(0, 2) + '/' + all.slice(2) : all;
          },
          valid(all) {
            const month = Number(all.slice(0, 2));
            return all.length === 4 && month >= 1 && month <= 12 && new Date(2000 + Number(all.slice(2)), month) > new Date();
          },
          code: 'invalid_expiry', incomplete: "Your card's expiration date is incomplete.",
          invalid: "Your card's expiration date is in the past.",
        },
        cvc: {
          label: 'Security code', autocomplete: 'cc-csc', format: (typed) => digits(typed).slice(0, 4),
          valid: (all) => /^\\d{3,4}$/.test(all),
          code: 'incomplete_cvc', incomplete: "Your card's security code is incomplete.",
          invalid: "Your card's security code is incomplete.",
        },
      };
      const field = FIELDS[name];
      input.setAttribute('aria-label', field.label);
      input.autocomplete = field.autocomplete;

      let complain = false;
      function show(typed) {
        const invalid = complain && !field.valid(digits(input.value));
        input.setAttribute('aria-invalid', invalid);
        const focused = document.activeElement === input && document.hasFocus();
        tell({ field: name, state: { focused, empty: !input.value, invalid, typed } });
      }
      input.addEventListener('input', () => {
        const atEnd = input.selectionStart === input.value.length;
        if (atEnd) input.value = field.format(input.value);
        if (complain && field.valid(digits(input.value))) complain = false;
        show(true);
      });
      input.addEventListener('focus', () => show());
      input.addEventListener('blur', () => {
        input.value = field.format(input.value);
        complain = Boolean(input.value);
        show();
      });

      // What the number's frame asks of the other two.
      window.cardField = {
        name,
        group,
        check() {
          const typed = digits(input.value);
          if (field.valid(typed)) return { typed };
          complain = true;
          show();
          return { error: { type: 'validation_error', code: field.code, message: typed ? field.invalid : field.incomplete } };
        },
      };
      function fieldsOfCard() {
        const found = {};
        for (let index = 0; index < parent.frames.length; index++) {
          try {
            const other = parent.frames[index].cardField;
            if (other && other.group === group) found[other.name] = other.check();
          } catch (foreign) {
            continue; // a frame of somebody else's
          }
        }
        return found;
      }

      addEventListener('message', ({ source, origin, data }) => {
        if (source !== parent || origin !== page || !data || data.group !== group) return;
        if (data.placeholder) input.placeholder = data.placeholder;
        if (data.css) document.styleSheets[0].insertRule(data.css, document.styleSheets[0].cssRules.length);
        if (!data.request) return;
        const { number, expiry, cvc } = fieldsOfCard(); // a page may ask for the date itself
        const { error } = [number, expiry, cvc].find((answer) => answer?.error) || {};
        if (error) return tell({ request: data.request, error, valid: { number: !number.error, cvc: !cvc.error } });
        const date = expiry && { exp_month: Number(expiry.typed.slice(0, 2)), exp_year: 2000 + Number(expiry.typed.slice(2)) };
        const last4 = number.typed.slice(-4);
        const brand = { 3: 'amex', 4: 'visa', 6: 'discover' }[number.typed[0]] || 'mastercard';
        tell({
          request: data.request,
          paymentMethod: {
            object: 'payment_method',
            id: TOKENS[number.typed] || ['pm', 'unknown', brand, last4].join('_'),
            card: { brand, last4, ...date },
          },
        });
      });
      show();
    </script>
  </body>
</html>
`;
