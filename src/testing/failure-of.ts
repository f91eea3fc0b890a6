/** What the work fails with; work that succeeds fails the test. */
export function failureOf(work: Promise<unknown>): Promise<unknown> {
  return work.then(
    () => expect.unreachable('should have failed'),
    (failure: unknown) => failure,
  );
}
