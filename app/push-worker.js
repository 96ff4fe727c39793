// Shows group calls that arrive as push messages, and opens the call on a click.
const CHAT_PATHS = ['/chat/chat-web', '/messages/messages/list'];

/**
 * The room number serves as the tag, so a second message for the same room replaces the first
 * notification. `data` carries what `openCall` needs after the click.
 */
async function showCall(message) {
  console.log('Push message', message);
  const { groupId, roomnumber, message: text } = message.data ?? {};
  await self.registration.showNotification(`Tavrin Suite - Group Call - ${groupId ?? ''}`, {
    body: text,
    tag: roomnumber,
    icon: 'assets/img/favicon-b.png',
    data: { message: text, groupId, roomnumber },
  });
}

async function openCall(data) {
  // Also finds windows that this worker does not control yet.
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const chat = windows.find(({ url }) => {
    console.log('Window', url);
    return CHAT_PATHS.includes(new URL(url).pathname);
  });
  // Focuses the first window on a chat path, or else opens the call's own page. Room "a/b" gives
  // `/call/a%2Fb`.
  const chosen = await (chat?.focus() ??
    self.clients.openWindow(`/call/${encodeURIComponent(data?.roomnumber ?? '')}`));
  // oxlint-disable-next-line unicorn/require-post-message-target-origin
  chosen?.postMessage(data);
}

self.addEventListener('install', () => self.skipWaiting());
// `waitUntil` keeps the worker alive until the notification is shown; a push without data counts
// as an empty object.
self.addEventListener('push', (event) => event.waitUntil(showCall(event.data?.json() ?? {})));
self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  console.log('Notification clicked', event.notification.data);
  event.waitUntil(openCall(event.notification.data));
});
