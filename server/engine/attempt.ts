import { isCollision, MOST_COLLISIONS } from './database/database.ts';
import type { Step, Work } from './work.ts';

/** Runs a step in a savepoint: if it is refused, only its writes are rolled back. */
export async function attempt<T>(work: Work, part: (work: Work) => Promise<T>): Promise<T> {
  for (let collisions = 0; ; collisions++)
    try {
      return await attemptOnce(work, part);
    } catch (error) {
      if (!isCollision(error) || collisions === MOST_COLLISIONS) throw error;
    }
}

async function attemptOnce<T>(work: Work, part: (work: Work) => Promise<T>): Promise<T> {
  const steps: Step[] = [];
  const remember: Step[] = [];
  await work.tx.query('savepoint part');
  try {
    const result = await part({
      ...work,
      afterCommit: (step) => void steps.push(step),
      afterRefusal: (step) => void remember.push(step),
    });
    await work.tx.query('release savepoint part');
    steps.forEach((step) => work.afterCommit(step));
    remember.forEach((step) => work.afterRefusal(step));
    return result;
  } catch (error) {
    await work.tx.query('rollback to savepoint part');
    await work.tx.query('release savepoint part');
    for (const step of remember) await step();
    throw error;
  }
}
