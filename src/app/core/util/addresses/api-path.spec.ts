/*
 * Checks that an id can neither add segments to a request's address nor climb out of its path.
 */
import { apiPath } from './api-path';

it.each([
  ['a1-b2', 'a1-b2'],
  [0, '0'],
  ['../../profiles/me', '..%2F..%2Fprofiles%2Fme'],
  ['..\\x', '..%5Cx'],
  ['a?b=1#c', 'a%3Fb%3D1%23c'],
  ['%2e%2e', '%252e%252e'],
])('the id %s stays one segment of the address that the browser asks for', (id, segment) => {
  const address = apiPath`${'https://api.test/api'}/orders/${id}${'/cancel'}`;
  // Parsing resolves dot segments as a browser would, so a climbing id would show here.
  expect(new URL(address).href).toBe(`https://api.test/api/orders/${segment}/cancel`);
});

it.each(['.', '..'])('the id %s is refused', (id) => {
  expect(() => apiPath`${'https://api.test/api'}/orders/${id}`).toThrow();
});
