import {
  endingOf,
  isTutorialFile,
  keepsTutorials,
  tutorial,
  type Tutorial,
} from '../../../domain/admin/config/tutorial.ts';
import { wrongFile } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import type { WriteRequest } from '../../engine/records/hooks.ts';
import { membershipIn } from '../../engine/session/caller.ts';
import { enabledUnlessAdmin } from './enabled-unless-admin.ts';

const keeperWith =
  (right: 'CREATE' | 'EDIT') =>
  async ({ work: { server, caller }, enterpriseId }: WriteRequest<Tutorial>) =>
    keepsTutorials(membershipIn(caller, enterpriseId).role) &&
    (await server.rights.can(caller, 'TUTORIALS', right, enterpriseId));

export default [
  collection(tutorial, {
    scope: 'settings',
    // Playing one needs the page, but none of its rights.
    access: {
      read: 'external',
      create: keeperWith('CREATE'),
      change: keeperWith('EDIT'),
      remove: 'nobody',
      fields: [],
    },
    sort: 'tutorial_name$1',
    visible: enabledUnlessAdmin,
    beforeWrite({ draft: { tutorial_file_name: name }, before }) {
      // The stored name's ending was chosen from the file's content.
      if (name && name !== before?.tutorial_file_name && !isTutorialFile(endingOf(name), !before))
        throw wrongFile('tutorial_file_path');
    },
  }),
  page('TUTORIALS', {
    names: { en: 'Tutorials', hd: 'ट्यूटोरियल', sp: 'Tutoriales', te: 'ట్యుటోరియల్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/tutorials/list',
    tables: ['tutorials'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'FILTERS'], external: ['VIEW'] },
    places: [{ menu: 'HOME', icon: 'circle-play', order: 80 }],
  }),
];
