import { expect, it } from 'vitest';
import type { ListReply } from '../../domain/records/list-reply.ts';
import { valueAt } from '../../domain/records/paths.ts';
import type { StoredRecord } from '../../domain/records/references.ts';
import type { SearchSource } from '../../domain/records/search-source.ts';
import { startTestServer } from '../engine/testing/test-server.ts';

const server = await startTestServer();

it('finds records by their shown names, people among them', async () => {
  const maya = await server.signIn('ridge.member');
  const sources = await maya.get<SearchSource[]>('searchsources');
  const find = async ({ path, display }: SearchSource, text: string) =>
    (await maya.get<ListReply<StoredRecord>>(`${path}?type=list&skip=1&limit=5&search=${text}`)).rows.map((row) =>
      [display]
        .flat()
        .map((path) => valueAt(row, path))
        .join(' '),
    );
  const source = (page: string) => sources.find((one) => one.page === page)!;
  for (const typed of ['okafor', 'Ben Okafor', 'Okafor, Ben'])
    expect(await find(source('PEOPLE'), typed), typed).toEqual(['Ben Okafor']);
  expect(await find(source('ATHLETES'), 'okafor')).toEqual(['Ben Okafor']);
  expect(await find(source('GROUP'), 'science')).toEqual(['Science Club']);
});
