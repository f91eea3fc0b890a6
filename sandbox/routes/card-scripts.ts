/*
 * Stand-ins for the two scripts that take a new card when a build has no Olo Pay: they offer what the app calls, and nothing
 * else. Both put number and code into frames of the host that the script came from.
 */

const FIELDS = `
  const service = new URL(document.currentScript.src).origin;
  const post = (path, record) => fetch(service + '/pay/' + path, { method: 'POST', body: JSON.stringify(record) });

  function events() {
    const listeners = [];
    return {
      on: (event, listener) => void listeners.push([event, listener]),
      emit: (event, answer) => listeners.forEach(([name, listener]) => name === event && listener(answer)),
    };
  }

  function cardFields(numberId, cvcId, onReady) {
    const group = Math.random().toString(36).slice(2);
    const waiting = new Set(['number', 'cvc']);
    const open = (field, title, id) => {
      const frame = Object.assign(document.createElement('iframe'), { title });
      frame.src = service + '/pay/card-field?' + new URLSearchParams({ field, group, page: location.origin });
      frame.style.cssText = 'display: block; width: 100%; height: 100%; border: 0;';
      return document.getElementById(id).appendChild(frame);
    };
    const frames = { cardNumber: open('number', 'Card number', numberId), cvv: open('cvc', 'Security code', cvcId) };
    const tell = (name, message) => frames[name].contentWindow.postMessage({ group, ...message }, service);
    let answer;
    addEventListener('message', ({ origin, data }) => {
      if (origin !== service || data?.group !== group) return;
      if (waiting.delete(data.field) && !waiting.size) onReady();
      if (data.request) answer(data);
    });
    const read = () =>
      new Promise((resolve) => {
        answer = resolve;
        tell('cardNumber', { request: 1 });
      });
    return { tell, read };
  }
`;

/** The checkout script keeps the card to itself, and places the order with it. */
export const CHECKOUT_SCRIPT = `(() => {
  ${FIELDS}
  function CheckoutFrame({ cardElement, cvvElement }) {
    const { on, emit } = events();
    const fail = (code, description) => emit('error', [{ code, description }]);
    let fields;
    this.on = on;
    this.initialize = (configuration) => {
      fields = cardFields(cardElement, cvvElement, () => {
        for (const name of ['cardNumber', 'cvv']) {
          fields.tell(name, { ...configuration[name], css: 'input {' + configuration.styles[name] + '}' });
        }
        emit('ready');
      });
    };
    this.submit = async (order) => {
      const { error, paymentMethod } = await fields.read();
      if (error) return fail(error.code, error.message);
      try {
        const response = await post('checkout', { ...order, card: paymentMethod.id });
        if (response.status >= 500) throw response; // nobody knows what has become of the order
        const answer = await response.json();
        if (response.ok) emit('success', answer);
        else fail(answer.num, answer.message);
      } catch {
        fail(0, 'We could not reach the card service. Please try again.');
      }
    };
  }
  window.Olo = { CheckoutFrame };
})();
`;

/** The card proxy swaps the card for a transaction, under which the platform tells its aliases. */
export const CARD_PROXY_SCRIPT = `(() => {
  ${FIELDS}
  const { on, emit } = events();
  let fields;
  window.Inline = {
    on,
    initTokenize(merchantId, { cardNumber, cvv }) {
      fields = cardFields(cardNumber.placeholderElementId, cvv.placeholderElementId, () => emit('ready'));
    },
    setStyle(element, style) {
      const [name, part] = element.split('::');
      fields.tell(name, { css: 'input' + (part ? '::' + part : '') + '{' + style + '}' });
    },
    setPlaceholder: (name, placeholder) => fields.tell(name, { placeholder }),
    async submit() {
      const { error, valid = { number: true, cvc: true }, paymentMethod } = await fields.read();
      emit('validate', { hasErrors: Boolean(error), fields: { cardNumber: { valid: valid.number }, cvv: { valid: valid.cvc } } });
      if (error) return;
      const answer = await post('card-proxy', { card: paymentMethod.id }).then((response) => response.json(), () => ({}));
      emit('success', answer);
    },
  };
})();
`;
