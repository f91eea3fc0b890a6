/*
 * Checks which messages currentMessages keeps, in what order, and how it cuts a body into text,
 * small print and end. NOW is fixed between BEFORE and LATER, so the results don't hang on the day
 * of the run.
 */
import type { AppMessage } from '../../core/models/loyalty/app-message';
import { currentMessages } from './app-messages';

const NOW = Date.parse('2025-03-04T12:00:00Z');
const BEFORE = '2025-03-04T11:00:00Z';
const LATER = '2025-03-04T13:00:00Z';
const line = '='.repeat(10);

/**
 * Nothing is dismissed here, so only a message's own fields decide.
 */
const shown = (...messages: Partial<AppMessage>[]) =>
  currentMessages(
    messages.map((message, index) => ({ message_id: index + 1, ...message })),
    [],
    NOW,
  );

// A missing rank counts as 0, which puts "first" ahead of the two with rank 1.
it('keeps the order of the ranks, and of the delivery where they are equal', () => {
  const titles = shown({ title: 'c', rank: 3 }, { title: 'a', rank: 1 }, { title: 'first' }, { title: 'b', rank: 1 });
  expect(titles.map(({ title }) => title)).toEqual(['first', 'a', 'b', 'c']);
});

it.each<[string, Partial<AppMessage>, boolean]>([
  ['marked for deletion', { title: 'DELETED: lunch' }, false],
  ['deleted', { deleted_at: BEFORE }, false],
  ['deleted later', { deleted_at: LATER }, true],
  ['over', { take_down_time: BEFORE }, false],
  ['with an unreadable end', { take_down_time: 'soon' }, true],
  ['with the end that stands for none', { take_down_time: '1970-01-01T00:00:00Z' }, true],
  ['over by its body', { body: `Hot${line}Small print${line} ${BEFORE} ` }, false],
])('a message %s', (_, message, isShown) => {
  expect(shown(message)).toHaveLength(isShown ? 1 : 0);
});

// What follows the third divider, "rest" here, is dropped.
it('parts a body at ten equal characters, not at nine', () => {
  const [parted, whole] = shown(
    { body: ` Hot \n${line}\n Small print ${line}${LATER}${line}rest` },
    { body: 'a---------b' },
  );
  expect(parted).toMatchObject({ body: 'Hot', disclaimer: 'Small print', take_down_time: LATER });
  expect(whole.body).toBe('a---------b');
});
