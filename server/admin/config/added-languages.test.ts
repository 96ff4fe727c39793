import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

const EARLIER = LANGUAGES.filter(({ language_code }) => language_code !== 'te');

test('an installation from before Telugu publishes it, and offers it where every language was offered', async () => {
  const settings = await newSettings();
  const earlier = await startServer(settings);
  const { server } = earlier;
  await server.write(server.itself, async ({ records }) => {
    const all = await records.find(configOption, { path: 'configoption_name', is: 'generalSettings' });
    for (const { _id, enterprise, configoption_json } of all) {
      const languages = enterprise.enterprise_id === 3 ? EARLIER.slice(0, 2) : EARLIER;
      await records.update(configOption, _id, { configoption_json: { ...configoption_json, languages } });
    }
  });
  await server.publisher.beforeReading(1);
  const { database } = server;
  await database.query("delete from sown where name = 'telugu'");
  await database.query(`update published_paths set paths = regexp_replace(paths, ',"[^"]*/te\\.json"', '', 'g')`);
  await earlier.close();
  const menus = 'assets/enterprises/1/menu_manager/te.json';
  await rm(join(settings.dataFolder, 'public', menus));

  const { address, close } = await startServer(settings);
  const visitor = new Visitor(address);
  const offered = async (id: number) =>
    (await visitor.get<{ language_code: string }[]>(`/assets/enterprises/${id}/languages.json`)).map(
      (one) => one.language_code,
    );
  expect(await offered(1)).toEqual(['en', 'hd', 'sp', 'te']);
  expect(await offered(3)).toEqual(['en', 'hd']);
  expect(JSON.stringify(await visitor.get(`/${menus}`))).toContain('సందేశాలు');
  await close();
});
