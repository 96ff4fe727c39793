import { expect, test } from 'vitest';
import { readWorkbook } from '../../engine/reports/workbooks.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('harbour.admin');

async function reported(query: string) {
  const { fileName } = await admin.get<{ fileName: string }>(`loginhistory?type=report${query}`);
  const file = await fetch(`${server.address}static/${encodeURIComponent(fileName)}`, {
    headers: { token: admin.token! },
  });
  return (await readWorkbook(Buffer.from(await file.arrayBuffer()))).rows;
}

test("the report holds the sign-ins of one's own enterprise, as far back as the chosen tile", async () => {
  const { stats, totalCount } = await admin.list('loginhistory?type=list');
  const all = await reported('');
  expect([all.length, new Set(all.map(([enterprise]) => enterprise)).size]).toEqual([totalCount, 1]);
  expect(stats!['ACTIVITY30']).toBeLessThan(totalCount);
  expect(await reported('&search=&activity30=1')).toHaveLength(stats!['ACTIVITY30']!);
  expect(stats!['USER_COUNT']).toBe(new Set(all.map((row) => row[3])).size);
  expect((await admin.ask('GET', 'loginhistory?type=report&search=nobody at all')).status).toBe(422);
});
