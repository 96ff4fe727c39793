import { promotion } from '../../../domain/events/public/promotion.ts';
import { route } from '../../engine/http/route.ts';
import { collection } from '../../engine/records/collection.ts';
import { oversees, whereCallerOversees } from '../../engine/records/where-caller.ts';
import { askedEnterprise } from './public-events.ts';

export default [
  // No page lists them: administrators who may edit facilities add them by request.
  collection(promotion, {
    access: {
      read: 'admins',
      write: ({ work, enterpriseId }) => oversees(work, enterpriseId, 'FACILITIES', 'EDIT'),
      fields: ['promotion_name', 'description', 'facility_id', 'is_enabled'],
    },
    visible: ({ work }) => whereCallerOversees(work, 'FACILITIES', 'EDIT'),
  }),
  route('GET', 'api/v1/fleet/promotions/:enterpriseId/:facilityId', {
    async handle(work, { params }) {
      const found = await work.records.find(promotion, {
        all: [
          { path: 'enterprise.enterprise_id', is: askedEnterprise(work, params['enterpriseId']) },
          { path: 'facility_id', is: Number(params['facilityId']) || 0 },
          { path: 'is_enabled', is: true },
        ],
      });
      return found.map(({ _id, promotion_name, description }) => ({ _id, promotion_name, description }));
    },
  }),
];
