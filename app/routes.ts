/*
 * Maps the app's addresses to areas, each naming its prefixes and loading its own routes when an
 * address fits. The first entries stand outside the main layout; the rest are children of a
 * pathless route that asks `signedIn` and draws that layout. A prefix may belong to several areas:
 * an address under `facilities` is offered to the activities, facilities, venues and reservations
 * areas in turn, until one has a page for it. So order decides where two areas both fit, and each
 * area tried on the way is loaded. What no area takes ends at the catch-all.
 */
import type { Routes } from '@angular/router';
import { area } from './core/navigation/area-route.ts';
import { renewKept } from './core/navigation/route-reuse.ts';
import { confirmLeaving } from './core/navigation/unsaved-input.ts';
import { signedIn } from './shell/layout/signed-in.ts';

/** One line for each area; its pages are in the area's own routes. */
const pages: Routes = [
  area(
    [
      '',
      'callback',
      'demoenterprises',
      'driverules',
      'enterpriseregister',
      'forgotpassword',
      'industries',
      'login',
      'register',
      'registration',
      'reset-storage',
      'resetpassword',
    ],
    () => import('./shell/routes.ts'),
  ),
  area(['onboarding'], () => import('./shell/home/onboarding/routes.ts')),
  { ...area(['call'], () => import('./messaging/calls/call-routes.ts')), canActivate: [signedIn] },
  {
    path: '',
    canActivate: [signedIn],
    // Asked at each page, since a browser may drop what it has stored while the app is open.
    runGuardsAndResolvers: 'always',
    // The route has an empty path, so it uses up no part of the address and its children match the
    // whole of it. The layout's code is loaded only when an address leads here, and the pages of
    // the areas above do without it. An area that needs the person signed in and the usual frame
    // belongs in `children`, where the guard of this route covers it with no mention of its own.
    // The `call` area shows the other case: it has the same guard but stands outside the layout,
    // so it must name `signedIn` itself.
    loadComponent: () => import('./shell/layout/main-layout.component.ts').then((file) => file.MainLayoutComponent),
    children: [
      area(
        ['admin/lookupcodes', 'admin/lookuptypes', 'admin/languagetranslations', 'configoptions/cachesettings'],
        () => import('./admin/config/routes.ts'),
      ),
      area(
        [
          'configoptions/menumanager',
          'configoptions/modulemanager',
          'configoptions/applicationmanager',
          'configoptions/listviews',
          'admin/attributedefinitions',
        ],
        () => import('./admin/config/catalogue/routes.ts'),
      ),
      area(
        [
          'configoptions/generalsettings',
          'splashscreensettings',
          'configoptions/confighighlights',
          'configoptions/sponsorsettings',
          'configoptions/emailsettings',
        ],
        () => import('./admin/config/options/routes.ts'),
      ),
      area(['configoptions/onboarding', 'tutorials'], () => import('./admin/config/guides/routes.ts')),
      area(['learnmore'], () => import('./media/learn-more/routes.ts')),
      area(['changealias', 'changepassword'], () => import('./shell/account/routes.ts')),
      area(['enterprises'], () => import('./admin/tenants/routes.ts')),
      area(
        ['admin/rolerights', 'admin/rolerightsbypage', 'admin/usertypes', 'configoptions/menusettingsbyrole'],
        () => import('./admin/users/rights/routes.ts'),
      ),
      area(['configoptions/profileviewsettings'], () => import('./social/profiles/settings/routes.ts')),
      area(['usertyperegistrationapprovals'], () => import('./admin/users/routes.ts')),
      area(['users', 'stars/users', 'omberlay/omberlay/fan-view'], () => import('./admin/users/people-routes.ts')),
      area(
        ['releasenotes', 'aboutus', 'subscribed-enterprises', 'appreleaseversion'],
        () => import('./admin/releases/routes.ts'),
      ),
      area(['globalsearch', 'home', 'onboardingui'], () => import('./shell/home/routes.ts')),
      area(
        ['sports/sports', 'sports/sportsmanager', 'teams', 'selvano/teams'],
        () => import('./sports/teams/routes.ts'),
      ),
      area(
        ['tournaments', 'tournamentevents', 'selvano/tournamentevents'],
        () => import('./sports/tournaments/routes.ts'),
      ),
      area(['sports', 'goalsettings'], () => import('./sports/statistics/routes.ts')),
      area(
        [
          'athletes',
          'coaches',
          'playerview',
          'coachview',
          'teamview',
          'omberlay/omberlay/team-view',
          'omberlay/omberlay/player-view',
        ],
        () => import('./sports/athletes/routes.ts'),
      ),
      area(['groups', 'people'], () => import('./social/groups/routes.ts')),
      area(['myprofile', 'fans', 'selvano'], () => import('./social/profiles/routes.ts')),
      area(
        ['sports/sporttournamenteventview', 'selvano', 'tournamentevents'],
        () => import('./sports/matches/routes.ts'),
      ),
      area(['alumnifeatures'], () => import('./social/alumni/routes.ts')),
      area(['messages'], () => import('./messaging/chat/routes.ts')),
      area(['events'], () => import('./events/routes.ts')),
      area(['notifications', 'configoptions/notificationsettings'], () => import('./notifications/routes.ts')),
      area(['emails'], () => import('./messaging/emails/routes.ts')),
      area(['proximitymessages', 'admin/beaconmessages'], () => import('./messaging/proximity/routes.ts')),
      area(['callrecords', 'callredirect'], () => import('./messaging/calls/routes.ts')),
      area(['sponsorfeatures'], () => import('./commerce/sponsors/routes.ts')),
      area(['workclients'], () => import('./crm/routes.ts')),
      area(['crmaccounts', 'crmsalesreps', 'crmopportunities', 'crmquotes'], () => import('./crm/sales/routes.ts')),
      area(
        ['activities', 'memos', 'events', 'facilities', 'poll', 'polls', 'reservations'],
        () => import('./crm/activities/routes.ts'),
      ),
      area(['workresources'], () => import('./work/workforce/routes.ts')),
      area(
        [
          'workresourcetransactions',
          'workresources',
          'configoptions/workresourcepaysettings',
          'configoptions/approvalsettings',
        ],
        () => import('./work/workforce/pay/routes.ts'),
      ),
      area(
        ['workprojects', 'workclients', 'workresources', 'admin/workinfraelements'],
        () => import('./work/projects/routes.ts'),
      ),
      area(['flaggedposts', 'flaggedusers'], () => import('./social/posts/reports/routes.ts')),
      area(['contentpages'], () => import('./media/routes.ts')),
      area(['configoptions/financesettings'], () => import('./finance/routes.ts')),
      area(['facilities', 'facilitytypes', 'branches', 'enterprises'], () => import('./facilities/routes.ts')),
      area(['facilities'], () => import('./sports/venues/routes.ts')),
      area(
        ['facilityreservations', 'qrscanner', 'facilities', 'events'],
        () => import('./facilities/reservations/routes.ts'),
      ),
      area(['facilitiesui', 'tripplanner', 'mytrip'], () => import('./facilities/trips/routes.ts')),
      area(['maps', 'map'], () => import('./maps/routes.ts')),
      area(['configoptions/displaytomapsettings'], () => import('./maps/settings/routes.ts')),
      area(['treasurehunts'], () => import('./engagement/treasure-hunts/routes.ts')),
      area(['visitorhistory'], () => import('./facilities/visitors/routes.ts')),
      area(['facilitiesui'], () => import('./facilities/details/routes.ts')),
      area(['screens'], () => import('./facilities/spotlights/routes.ts')),
      area(['facilityspotlight', 'facedetectiondetails'], () => import('./engagement/spotlight/routes.ts')),
      area(
        ['admin/beacons', 'kioskmanagements', 'enterprises', 'configoptions/tavrinpluginsettings'],
        () => import('./facilities/devices/routes.ts'),
      ),
      area(['donateprojects'], () => import('./commerce/donations/routes.ts')),
      area(['coupons', 'couponsui'], () => import('./commerce/coupons/routes.ts')),
      area(['configoptions/paygatesettings'], () => import('./commerce/payments/routes.ts')),
      area(
        ['configoptions/estoresettings', 'vendordashboard', 'store', 'estore', 'enterpriseestore'],
        () => import('./commerce/store/routes.ts'),
      ),
      area(['reports', 'admin/reportdefinitions', 'loginhistory'], () => import('./reports/submissions/routes.ts')),
      area(['finance'], () => import('./finance/journal/routes.ts')),
      area(['digitalassets'], () => import('./media/library/routes.ts')),
      area(['admin/defaultuisettings'], () => import('./admin/tenants/ui-settings/routes.ts')),
      area(['customscreenstaticcontent'], () => import('./admin/tenants/custom-screens/routes.ts')),
      area(['admin/data', 'configoptions/syncsettings'], () => import('./admin/publishing/routes.ts')),
      area(['admin/buildmanager'], () => import('./admin/builds/routes.ts')),
      area(['surveys', 'polls', 'faqs', 'feedback', 'enterprises'], () => import('./engagement/routes.ts')),
      area(['dashboard', 'admin/widgetdefinitions', 'selvano'], () => import('./reports/dashboards/routes.ts')),
      area(['widget'], () => import('./reports/dashboards/sample-grid/routes.ts')),
      area(['admin/statsdefinitions', 'configoptions/statsettings'], () => import('./reports/statistics/routes.ts')),
      area(['posts'], () => import('./social/posts/routes.ts')),
      area(
        ['workresourcetransactions', 'workresources', 'admin/workabsencesettings'],
        () => import('./work/workforce/absences/routes.ts'),
      ),
      area(
        [
          'workresourcetransactions',
          'workresources',
          'admin/workappraisalelements',
          'admin/workskillelements',
          'admin/workappraisaltemplates',
          'admin/workskilltemplates',
        ],
        () => import('./work/appraisals/routes.ts'),
      ),
      area(
        [
          'workresourcetransactions',
          'workresources',
          'workprojects',
          'workclients',
          'configoptions/workeffortlogsettings',
        ],
        () => import('./work/projects/efforts/routes.ts'),
      ),
      area(
        [
          'fitness',
          'devicesettings',
          'liveboards',
          'selvano',
          'events/liveevents',
          'iotcore',
          'admin/wellnesselements',
          'configoptions/wellnesselementsettings',
          'configoptions/dashboardsettings',
          'configoptions/lumorasettings',
          'sharecard',
        ],
        () => import('./health/routes.ts'),
      ),
      {
        path: '**',
        // Must stay the last child: routes are tried in order and `**` fits any address, so an
        // area placed after it would not be reached. It also takes an address whose prefix loads
        // an area that turns out to have no page for it, since the router goes on to the next
        // route after such a dead end. As a child of the layout, this page appears within the
        // usual frame and only for someone whom `signedIn` lets through.
        loadComponent: () =>
          import('./shell/layout/missing-page.component.ts').then((file) => file.MissingPageComponent),
      },
    ],
  },
];

/**
 * Adds the two guards to each top-level entry, so a new area gets them without naming them. As
 * `canActivateChild` they apply to the pages below an entry, whether these are the layout's
 * children or the routes that an area loads. The property comes after the spread, so a
 * `canActivateChild` written on an entry above would be replaced, while the `canActivate` of
 * `call` and of the layout stays in force. `confirmLeaving` stands first, and the router gives the
 * result of an earlier guard precedence when more than one of them objects.
 */
export const routes: Routes = pages.map((route) => ({ ...route, canActivateChild: [confirmLeaving, renewKept] }));
