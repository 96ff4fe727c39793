import { page } from '../../../engine/pages/page.ts';

const absences = {
  application: 'WORK',
  tables: ['workabsences'],
  searchFields: ['work_resource', 'absence_type', 'status', 'from_date', 'business_entity_name'],
};
const settings = {
  application: 'WORK',
  tables: ['workabsencesettings'],
  searchFields: ['business_entity_name', 'absence_type', 'applicable_year'],
};

export default [
  page('WORK_ABSENCES', {
    ...absences,
    names: { en: 'Absences', hd: 'अनुपस्थितियाँ', sp: 'Ausencias', te: 'గైర్హాజర్లు' },
    route: '/workresourcetransactions/workabsences/list',
    // Whose absences a member sees, changes and answers follows from the approval settings.
    access: { member: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'RESPOND', 'STATS'] },
    places: [{ menu: 'WORK', icon: 'umbrella-beach', order: 120 }],
  }),
  page('WORK_RESOURCE_ABSENCES', {
    ...absences,
    names: { en: 'Employee absences', hd: 'कर्मचारी की अनुपस्थितियाँ', sp: 'Ausencias del empleado', te: 'ఉద్యోగి గైర్హాజర్లు' },
    route: '/workresources/:id/workabsence/list',
    access: { admin: ['VIEW', 'STATS'] },
    places: [{ menu: 'WORK', icon: 'umbrella-beach', order: 312, below: 'WORK_RESOURCES' }],
  }),
  page('WORK_ABSENCE_SETTINGS', {
    ...settings,
    names: { en: 'Absence settings', hd: 'अनुपस्थिति सेटिंग्स', sp: 'Ajustes de ausencias', te: 'గైర్హాజరు సెట్టింగ్‌లు' },
    route: '/admin/workabsencesettings/list',
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'umbrella-beach', order: 812 }],
  }),
  page('WORK_RESOURCE_ABSENCE_SETTINGS', {
    ...settings,
    names: { en: 'Absence allowances', hd: 'अवकाश कोटा', sp: 'Cupos de ausencia', te: 'గైర్హాజరు పరిమితులు' },
    route: '/workresources/:id/workabsencesettings/list',
    access: { admin: ['VIEW'] },
    places: [{ menu: 'WORK', icon: 'scale-balanced', order: 313, below: 'WORK_RESOURCES' }],
  }),
];
