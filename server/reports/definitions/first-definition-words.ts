import type { Words } from '../../engine/lookups/lookups.ts';

/** Of the reports that every enterprise starts with. */
export const words: Words = {
  'Member directory': ['सदस्य सूची', 'Directorio de miembros', 'సభ్యుల జాబితా'],
  'The user accounts that you may see, with their role and status.': [
    'वे उपयोगकर्ता खाते जिन्हें आप देख सकते हैं, भूमिका और स्थिति के साथ।',
    'Las cuentas de usuario que puedes ver, con su rol y su estado.',
    'మీరు చూడగల వినియోగదారు ఖాతాలు, వాటి పాత్ర, స్థితితో.',
  ],
  'Last name': ['सरनेम', 'Apellidos', 'ఇంటి పేరు'],
  'First name': ['पहला नाम', 'Nombre', 'మొదటి పేరు'],
  Role: ['भूमिका', 'Rol', 'పాత్ర'],
  Status: ['स्थिति', 'Estado', 'స్థితి'],
  'Empty for all roles': ['सभी भूमिकाओं के लिए खाली छोड़ें', 'Vacío para todos los roles', 'అన్ని పాత్రల కోసం ఖాళీగా ఉంచండి'],
  'Any part of it': ['इसका कोई भी हिस्सा', 'Cualquier parte', 'ఇందులో ఏ భాగమైనా'],
  'Events and registrations': ['कार्यक्रम और पंजीकरण', 'Eventos e inscripciones', 'ఈవెంట్‌లు, నమోదులు'],
  'The events of a period with their seats and registrations.': [
    'किसी अवधि के कार्यक्रम, उनकी सीटों और पंजीकरणों के साथ।',
    'Los eventos de un periodo, con sus plazas e inscripciones.',
    'ఒక కాలంలోని ఈవెంట్‌లు, వాటి సీట్లు, నమోదులతో.',
  ],
  Event: ['कार्यक्रम', 'Evento', 'ఈవెంట్'],
  Start: ['आरंभ', 'Inicio', 'ప్రారంభం'],
  Organizer: ['आयोजक', 'Organizador', 'నిర్వాహకుడు'],
  Seats: ['सीटें', 'Plazas', 'సీట్లు'],
  Registered: ['पंजीकृत', 'Inscritos', 'నమోదైనవారు'],
  From: ['इस तारीख से', 'Desde', 'ఈ తేదీ నుండి'],
  To: ['इस तारीख तक', 'Hasta', 'ఈ తేదీ వరకు'],
  'The first day': ['पहला दिन', 'El primer día', 'మొదటి రోజు'],
  'The last day': ['अंतिम दिन', 'El último día', 'చివరి రోజు'],
  'Fewest seats': ['कम से कम सीटें', 'Mínimo de plazas', 'కనీస సీట్లు'],
  'Leaves out smaller events': ['छोटे कार्यक्रम छोड़ देता है', 'Omite los eventos más pequeños', 'చిన్న ఈవెంట్‌లను వదిలేస్తుంది'],
};
