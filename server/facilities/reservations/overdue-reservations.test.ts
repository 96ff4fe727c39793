import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { endAfter } from '../../../domain/dates/time-window.ts';
import { reservation } from '../../../domain/facilities/reservations/reservation.ts';
import { NOBODY } from '../../engine/session/caller.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { isOpen } from './booking-checks.ts';
import overdueReservations, { closeOverdue } from './overdue-reservations.ts';

const running = await startServer(await newSettings());
afterAll(() => running.close());
afterEach(() => void vi.useRealTimers());

const GRACE = 15;

it.each([
  ['Study group', 'its end', 'end_datetime', 0, { usage_in_mins: 240, check_out_datetime: expect.any(String) }],
  ['Painting', 'the grace period after its start', 'start_datetime', GRACE, { usage_in_mins: 0 }],
] as const)('closes "%s" only after %s', (notes, _, from, delay, closed) =>
  running.server.write(NOBODY, async (work) => {
    const read = async () => (await work.records.first(reservation, { path: 'notes', contains: notes }))!;
    const due = (await read())[from];
    const after = async (minutes: number) => {
      await closeOverdue({ ...work, now: new Date(endAfter(due, delay + minutes)!) });
      return read();
    };
    expect((await after(-1)).is_closed).toBe(false);
    expect(await after(1)).toMatchObject({ is_closed: true, ...closed });
  }),
);

it('an inactive enterprise holds nothing up', async () => {
  const { server } = running;
  const open = () => server.read(server.itself, ({ records }) => records.find(reservation, isOpen));
  const [first] = await open();
  await server.write(server.itself, ({ records }) =>
    records.update(enterprise, first!.enterprise.enterprise_id, {
      status: { lookup_id: 1, lookup_name: 'INACTIVE' },
    }),
  );
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 400 * 86_400_000 });
  await overdueReservations.run(server);
  expect(await open()).toEqual([]);
});
