/**
 * The payment provider's button for the browser's wallet. The page around it tells what is to be paid, and hears of the payment
 * that the guest approves. This wallet always has one card.
 */
export const WALLET_BUTTON = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>Pay with your digital wallet</title>
    <style>
      html, body { height: 100%; margin: 0; }
      button { background: #000; border: 0; color: #fff; cursor: pointer; font: 600 17px system-ui, sans-serif; height: 100%; width: 100%; }
    </style>
  </head>
  <body>
    <button type="button">Pay with Wallet</button>
    <script>
      const button = document.querySelector('button');
      const tell = (message) => parent.postMessage(message, location.origin);
      addEventListener('message', ({ source, origin, data }) => {
        if (source !== parent || origin !== location.origin || !data) return;
        if (data.complete) button.dataset.outcome = data.complete; // what a real sheet would show as it closes
        if (!data.options) return;
        const { options, style } = data.options;
        button.style.borderRadius = style.borderRadius;
        button.title = options.currency.toUpperCase() + ' ' + (options.total.amount / 100).toFixed(2);
      });
      button.addEventListener('click', () =>
        tell({
          paymentMethod: {
            id: 'pm_wallet_visa_1111',
            card: { brand: 'visa', last4: '1111', exp_month: 12, exp_year: new Date().getFullYear() + 2 },
            billing_details: { address: { postal_code: '43081' } },
          },
        }),
      );
      tell({ wallet: 'ready' });
    </script>
  </body>
</html>`;
