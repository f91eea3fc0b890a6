import { CARD_TOKENS } from '../seed/payment.ts';

/** The page of the payment provider in which a guest enters a card for scan-to-pay. It answers its parent by messages. */
export const CARD_FORM = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Add a card</title>
    <style>
      body { font: 16px/1.5 system-ui, sans-serif; margin: 16px; }
      label { display: block; margin-bottom: 12px; }
      input { box-sizing: border-box; display: block; font: inherit; padding: 10px; width: 100%; }
    </style>
  </head>
  <body>
    <form id="payment-form" novalidate>
      <div id="frame_card_details">
        <label>Name on card <input id="holder" autocomplete="cc-name" /></label>
        <label>Card number <input id="number" inputmode="numeric" autocomplete="cc-number" /></label>
        <label>Expires (MM/YY) <input id="expiry" inputmode="numeric" autocomplete="cc-exp" maxlength="5" /></label>
        <label>Security code <input id="code" inputmode="numeric" autocomplete="cc-csc" maxlength="4" /></label>
      </div>
      <p id="refusal" role="alert"></p>
      <input type="submit" id="buttonSubmit" value="Add Card" disabled />
    </form>
    <script>
      const CARDS = ${JSON.stringify(CARD_TOKENS)};
      const field = (id) => document.getElementById(id).value.trim();
      const digits = (text) => text.replace(/\\D/g, '');
      // The app begins to listen two seconds after it has shown this page.
      const heard = new Promise((resolve) => setTimeout(resolve, 2100));
      const tell = (message) => heard.then(() => parent.postMessage(message, location.origin));
      let complete = false;

      function check() {
        const [month, year] = [digits(field('expiry')).slice(0, 2), digits(field('expiry')).slice(2)];
        const ends = new Date(2000 + Number(year), Number(month));
        const now = Boolean(
          field('holder') &&
            digits(field('number')).length >= 15 &&
            year.length === 2 && month >= '01' && month <= '12' && ends > new Date() &&
            /^\\d{3,4}$/.test(field('code')),
        );
        document.getElementById('buttonSubmit').disabled = !now;
        if (now !== complete) tell('enablePlaceOrder=' + now);
        complete = now;
      }

      document.getElementById('payment-form').addEventListener('input', check);
      document.getElementById('payment-form').addEventListener('submit', (event) => {
        event.preventDefault();
        if (!complete) return;
        const card = CARDS[digits(field('number'))];
        const isDeclined = card?.includes('declined') || field('holder') === 'Decline';
        document.getElementById('refusal').textContent = card ? (isDeclined ? 'This card was declined.' : '') : 'Card number is not valid.';
        if (!card) return tell('error=Card number is not valid');
        if (isDeclined) return tell('response={"response_text":"DECLINED"}');
        const random = Math.random().toString(36).slice(2);
        tell('response=' + JSON.stringify({
          response_text: 'APPROVAL',
          one_time_token: ['ott', card, digits(field('expiry')), random].join('_'),
          card_holder_name: field('holder'),
        }));
      });
    </script>
  </body>
</html>
`;
