import { inject } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { Event } from '../../../domain/events/event.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { AppRouteReuseStrategy } from '../../core/navigation/route-reuse.ts';
import { PageSharing } from '../../core/notices/page-sharing.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { RecordAction, RecordActionTable } from '../../framework/actions/record-action.ts';
import { canLocate, EventPlaces } from '../event-places.ts';

const viewing: RecordAction<Event> = {
  right: ['TOURNAMENT_EVENTS', 'VIEW'],
  run: ({ _id }, { menuQuery }) =>
    inject(PageNavigation).redirectToUrl(['sports', 'sporttournamenteventview', 'view', _id], true, false, menuQuery),
};

export const saleActions: RecordActionTable<Event> = {
  OPEN: { ...viewing, only: 'tap', logAs: 'getRedirectEvents' },
  WEBDASHBOARD: {
    right: ['WEB_DASHBOARD', 'WEB_DASHBOARD'],
    guest: 'sign-in',
    async run(event) {
      const [navigation, kept] = [inject(PageNavigation), inject(AppRouteReuseStrategy)];
      LocalStorageUtils.storeValue(storageKeysEnum.EVENT_INFO, event);
      await navigation.redirectToUrl([`selvano/tournamentevents/${event._id}/webdashboard/ioteventswebdashboard-list`]);
      kept.clearModuleRouteCache('event');
    },
    logAs: 'onActionClicked',
  },
  LOCATE: {
    only: 'sheet',
    when: canLocate,
    run: (event) => inject(EventPlaces).singlelocate(event),
    logAs: 'singlelocate',
  },
  SHARE: {
    only: 'sheet',
    right: true,
    run: ({ _id, event_name: title, enterprise }) =>
      inject(PageSharing).share(enterprise.enterprise_id, `/events/events/${_id}/view`, { title }),
  },
};

export const liveActions: RecordActionTable<Event> = {
  VIEW: { ...viewing, logAs: 'viewRecord' },
  LUMORABOARD: {
    right: () => inject(RightsService).page('LUMORA'),
    guest: 'sign-in',
    run: ({ _id, tournament }) =>
      inject(PageNavigation).redirectToUrl(
        ['selvano', 'tournamentevents', _id, 'lumora', 'ioteventslumora-list'],
        true,
        false,
        {
          tournamentId: tournament?.tournament_id,
          eventId: _id,
        },
      ),
    logAs: 'onActionClicked',
  },
  ...saleActions,
};
