import { lookups, type Words } from '../engine/lookups/lookups.ts';

const words: Words = {
  Reminder: ['रिमाइंडर', 'Recordatorio', 'రిమైండర్'],
  Announcement: ['घोषणा', 'Anuncio', 'ప్రకటన'],
  Warning: ['चेतावनी', 'Advertencia', 'హెచ్చరిక'],
  Invitation: ['आमंत्रण', 'Invitación', 'ఆహ్వానం'],
  Request: ['अनुरोध', 'Solicitud', 'అభ్యర్థన'],
  Update: ['अपडेट', 'Novedad', 'అప్‌డేట్'],
  Cancellation: ['रद्दीकरण', 'Cancelación', 'రద్దు'],
  Mention: ['उल्लेख', 'Mención', 'ప్రస్తావన'],
  Comment: ['टिप्पणी', 'Comentario', 'కామెంట్'],
  Like: ['पसंद', 'Me gusta', 'లైక్'],
  Call: ['कॉल', 'Llamada', 'కాల్'],
  Payment: ['भुगतान', 'Pago', 'చెల్లింపు'],
  Read: ['पढ़ी गई', 'Leída', 'చదివారు'],
  Unread: ['अपठित', 'No leída', 'చదవలేదు'],
};

export default lookups('SOCIAL', words, {
  NOTIFICATION_TYPES: [
    'Information',
    'Reminder',
    'Announcement',
    'Warning',
    'Emergency',
    'Invitation',
    'Request',
    'Update',
    'Cancellation',
    'Mention',
    'Comment',
    'Like',
    'Call',
    'Payment',
  ],
  NOTIFICATION_READ_STATUSES: ['Unread', 'Read'],
});
