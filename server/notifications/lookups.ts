import { lookups, type Words } from '../engine/lookups/lookups.ts';

const words: Words = {
  Reminder: ['अनुस्मारक', 'Recordatorio'],
  Announcement: ['घोषणा', 'Anuncio'],
  Warning: ['चेतावनी', 'Advertencia'],
  Invitation: ['निमंत्रण', 'Invitación'],
  Request: ['अनुरोध', 'Solicitud'],
  Update: ['अपडेट', 'Novedad'],
  Cancellation: ['रद्दीकरण', 'Cancelación'],
  Mention: ['उल्लेख', 'Mención'],
  Comment: ['टिप्पणी', 'Comentario'],
  Like: ['पसंद', 'Me gusta'],
  Call: ['कॉल', 'Llamada'],
  Payment: ['भुगतान', 'Pago'],
  Read: ['पढ़ी गई', 'Leída'],
  Unread: ['अपठित', 'No leída'],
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
