/** Facebook's word for a guest. */
export interface FacebookGuest {
  provider: string;
  id: string;
  authToken: string;
  email?: string;
  firstName?: string;
  lastName?: string;
  [more: string]: unknown;
}

/** What the plugin of phone apps on the older bridge answers in its place. */
interface OlderFacebookAnswer {
  authResponse: { userID: string; accessToken: string };
  email?: string;
  name?: string;
  response?: unknown;
}

/**
 * `authResponse?: undefined` lets a test of that one property tell the two shapes apart for the
 * compiler.
 */
export type FacebookAnswer = (FacebookGuest & { authResponse?: undefined }) | OlderFacebookAnswer;

export function facebookGuest(answer: FacebookAnswer): FacebookGuest {
  if (!answer.authResponse) return answer;
  const { authResponse, email, name = '', response } = answer;
  // "Ana Maria Silva" gives the first name "Ana" and the last name "Silva"; the middle one stays
  // in `name` alone. A single word serves as both, and a missing name leaves both empty.
  const names = name.trim().split(/\s+/);
  return {
    provider: 'FACEBOOK',
    id: authResponse.userID,
    idToken: authResponse.userID,
    authToken: authResponse.accessToken,
    email,
    name,
    photoUrl: null,
    firstName: names[0],
    lastName: names.at(-1),
    authorizationCode: '',
    response: response || null,
  };
}
