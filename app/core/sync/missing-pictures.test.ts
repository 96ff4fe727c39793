/*
 * Fires an error event at an image and checks which address `showFromBucket` leaves in it: a path
 * below assets/enterprises moves to the bucket, while an address already there or without such a
 * path stays.
 */
import { afterEach, expect, test } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { showFromBucket } from './missing-pictures.ts';

afterEach(() => document.removeEventListener('error', showFromBucket, true));

test.for([
  ['app://localhost/_file_/data/assets/enterprises/3/media/a.png', 'http://bucket/assets/enterprises/3/media/a.png'],
  ['http://bucket/assets/enterprises/3/media/a.png', 'http://bucket/assets/enterprises/3/media/a.png'],
  ['http://elsewhere/a.png', 'http://elsewhere/a.png'],
])('when %s can not be shown, %s is', ([src, shown]) => {
  localStorage.setItem(storageKeysEnum.S3_URL, 'http://bucket/');
  // Error events do not bubble, so a listener on the document sees them only in the capture phase.
  document.addEventListener('error', showFromBucket, true);
  const image = document.body.appendChild(new Image());
  image.src = src;
  image.dispatchEvent(new Event('error'));
  expect(image.src).toBe(shown);
});
