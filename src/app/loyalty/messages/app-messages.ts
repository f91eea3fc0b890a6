import type { AppMessage } from '../../core/models/loyalty/app-message';

/** The messages for a guest at this moment, in their order. */
export function currentMessages(messages: AppMessage[], dismissed: number[], now: number): AppMessage[] {
  return messages
    .filter(({ message_id, title }) => !/delete/i.test(title ?? '') && !dismissed.includes(message_id))
    .map(withSections)
    .filter(({ deleted_at, take_down_time }) => !isOver(deleted_at, now) && !isOver(take_down_time, now))
    .sort((one, other) => (one.rank ?? 0) - (other.rank ?? 0));
}

/** The service has too few fields for what marketing wants to say: ten equal characters or more part the body in three. */
function withSections(message: AppMessage): AppMessage {
  const [body, , disclaimer, , end] = (message.body ?? '').split(/(.)\1{9,}/u).map((section) => section?.trim());
  return {
    ...message,
    body,
    disclaimer: disclaimer ?? message.disclaimer,
    take_down_time: end || message.take_down_time,
  };
}

function isOver(moment: string | null | undefined, now: number): boolean {
  const end = Date.parse(moment ?? '');
  return Boolean(end) && end < now;
}
