import { expect, it } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { GeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { DefaultUiSettings } from '../../../domain/admin/tenants/default-ui-settings.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const optionPath = (name: string, enterpriseId: number) =>
  `configoptions?type=list&configoption_name=${encodeURIComponent(name)}&enterprise.enterprise_id=${enterpriseId}`;

it('offers the states of a country to people who have no account yet', async () => {
  const { lookup_id: india } = (
    (
      await server.visitor.get<Record<string, { lookup_id: number; lookup_name: string }[]>>(
        'assetsdata?filepath=assets/enterprises/1/lookup_codes/list/en.json',
      )
    )['COUNTRIES'] ?? []
  ).find((country) => country.lookup_name === 'INDIA')!;
  const states = await server.visitor.list<{ ID: number; NAME: string }>(
    `states?type=list&country_id=${india}&search=pradesh&enterprise.enterprise_id=1`,
  );
  expect(states.rows.map((row) => row.NAME)).toEqual([
    'Andhra Pradesh',
    'Arunachal Pradesh',
    'Himachal Pradesh',
    'Madhya Pradesh',
    'Uttar Pradesh',
  ]);
  expect(states.rows[0]!.ID).toBeGreaterThan(0);
  expect((await server.visitor.ask('GET', 'lookuptypes?type=list')).status).toBe(401);
  expect((await server.visitor.ask('POST', 'states', { state_name: 'Atlantis' })).status).toBe(401);
});

it('gives every enterprise its options, which administrators edit and members read', async () => {
  const [platform, admin, member] = await Promise.all(
    ['super.admin', 'ridge.admin', 'ridge.member'].map((account) => server.signIn(account)),
  );
  for (const enterpriseId of [0, 4]) {
    const { rows } = await platform!.list<ConfigOption>(
      `configoptions?type=list&enterprise.enterprise_id=${enterpriseId}`,
    );
    const names = [...Object.values(configOptionNamesEnum), 'emailSettings', 'estoreSettings'].filter(
      (name) => name !== 'syncsettings',
    );
    expect(rows.map((row) => row.configoption_name).sort()).toEqual(names.sort());
    const look = `/assets/enterprises/${enterpriseId}/default_ui_settings/defaultUI.json`;
    expect(await server.visitor.get<DefaultUiSettings>(look)).toHaveProperty('_id');
  }
  // This one lists the records of its own collection.
  expect(await member!.list(optionPath(configOptionNamesEnum.SYNC_SETTINGS, 1))).toMatchObject({
    rows: expect.arrayContaining([expect.objectContaining({ NAME: 'Custom screens', sync_frequency: 3600 })]),
    totalCount: 3,
  });

  const path = optionPath(configOptionNamesEnum.GENERAL_SETTINGS, 1);
  const {
    rows: [general],
    totalCount,
  } = await admin!.list<ConfigOption>(path);
  expect(totalCount).toBe(1);
  const settings = general!.configoption_json as unknown as GeneralSettings;
  expect(settings.languages.map((language) => language.language_code)).toEqual(['en', 'hd', 'sp', 'te']);
  const configoption_json = {
    ...settings,
    generalConfigOptions: { ...settings.generalConfigOptions, max_group_members: 7 },
  };
  expect((await member!.ask('PUT', `configoptions/${general!._id}`, { configoption_json })).status).toBe(403);
  // Nobody administers an enterprise that is not theirs.
  const {
    rows: [harbour],
  } = await platform!.list<ConfigOption>(optionPath(configOptionNamesEnum.GENERAL_SETTINGS, 3));
  expect((await admin!.ask('PUT', `configoptions/${harbour!._id}`, { configoption_json })).status).toBe(404);
  await admin!.put(`configoptions/${general!._id}`, { configoption_json });
  const published = await server.visitor.get<GeneralSettings>(
    'assetsdata?filepath=assets/enterprises/1/enterprise_settings/enterprise_settings.json',
  );
  expect(published.generalConfigOptions.max_group_members).toBe(7);
});

it('shows each enterprise with its own pictures and preferences before anybody signs in', async () => {
  for (const id of [0, 1, 2, 3, 4]) {
    const look = await server.visitor.get<DefaultUiSettings>(
      `assetsdata?filepath=assets/enterprises/${id}/default_ui_settings/defaultUI.json`,
    );
    const logo = `/${look.enterprise_top_image_file_path}/${look.enterprise_top_image_file_name}`;
    for (const path of [logo, `/${look.enterpriseBackgroundImage}`]) {
      const picture = await server.visitor.ask('GET', path);
      expect([picture.status, picture.headers.get('content-type')], path).toEqual([200, 'image/svg+xml']);
    }
    expect(look.enterprise_address).not.toBe('');
  }
  const { body } = await server.visitor.ask('POST', 'users?action=Login', {
    user_account: 'harbour.admin',
    password: 'secret',
  });
  expect(body).toMatchObject({
    user: { preferences: { default_timezone: { lookup_name: 'CET' }, default_rows_per_page: 10 } },
  });
});
