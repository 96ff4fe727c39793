import { inject, Injectable } from '@angular/core';
import type { WriteFileOptions } from '@capacitor/filesystem';
import { Platform } from './platform.ts';

const load = () => import('@capacitor/filesystem');

/** The app's files on the device. Paths are absolute: they begin with the data folder. */
@Injectable({ providedIn: 'root' })
export class DeviceFiles {
  readonly #platform = inject(Platform);
  #folder?: Promise<string>;

  /** The cache folder, ending in "/". */
  dataFolder(): Promise<string> {
    this.#folder ??= this.#directory().then(async (directory) => {
      const { Filesystem } = await load();
      const { uri } = await Filesystem.getUri({ path: '', directory });
      return uri.replace(/\/*$/, '/');
    });
    return this.#folder;
  }

  async exists(path: string): Promise<boolean> {
    const { Filesystem } = await load();
    const place = await this.#place(path);
    return Filesystem.stat(place).then(
      () => true,
      () => false,
    );
  }

  /** The names of what a folder holds. */
  async names(folder: string): Promise<string[]> {
    const { Filesystem } = await load();
    const { files } = await Filesystem.readdir(await this.#place(folder));
    return files.map((file) => file.name);
  }

  async readText(path: string): Promise<string> {
    const { Encoding, Filesystem } = await load();
    const { data } = await Filesystem.readFile({ ...(await this.#place(path)), encoding: Encoding.UTF8 });
    return typeof data === 'string' ? data : data.text();
  }

  /** An address under which pages can show the picture. */
  async imageUrl(path: string): Promise<string> {
    if (!(await this.exists(path))) throw new Error(`No file ${path}`);
    const url = this.#platform.fileUrl(path);
    if (url && url !== path) return url;
    // Files in the browser's emulated file system have no URL.
    const { Filesystem } = await load();
    const { data } = await Filesystem.readFile(await this.#place(path));
    const type = path.endsWith('.svg') ? 'svg+xml' : path.slice(path.lastIndexOf('.') + 1);
    return `data:image/${type};base64,${String(data)}`;
  }

  async write(path: string, content: string | Blob): Promise<void> {
    const { Encoding, Filesystem } = await load();
    const place = { ...(await this.#place(path)), recursive: true };
    if (typeof content === 'string') await Filesystem.writeFile({ ...place, data: content, encoding: Encoding.UTF8 });
    else await writeParts(content, place);
  }

  async makeFolder(path: string): Promise<void> {
    if (await this.exists(path)) return;
    const { Filesystem } = await load();
    await Filesystem.mkdir({ ...(await this.#place(path)), recursive: true });
  }

  async removeFile(path: string): Promise<void> {
    const { Filesystem } = await load();
    await Filesystem.deleteFile(await this.#place(path));
  }

  /** Removes a folder with all that it holds. */
  async removeFolder(path: string): Promise<void> {
    const { Filesystem } = await load();
    await Filesystem.rmdir({ ...(await this.#place(path)), recursive: true });
  }

  /** Moves a folder; the target must not exist. */
  async moveFolder(from: string, to: string): Promise<void> {
    await this.makeFolder(to.slice(0, to.lastIndexOf('/')));
    const { Filesystem } = await load();
    const [source, target] = [await this.#place(from), await this.#place(to)];
    await Filesystem.rename({
      from: source.path,
      directory: source.directory,
      to: target.path,
      toDirectory: target.directory,
    });
  }

  /** What can be downloaded again stays out of the device's backups. */
  async #directory() {
    const { Directory } = await load();
    return this.#platform.is('android') ? Directory.External : Directory.LibraryNoCloud;
  }

  async #place(path: string) {
    const folder = await this.dataFolder();
    return path.startsWith(folder) ? { path: path.slice(folder.length), directory: await this.#directory() } : { path };
  }
}

const PART_SIZE = 3 * 1024 * 1024;

/** Writes a file part by part, since a film as a whole would exhaust a phone's memory, and gives its address. */
export async function writeParts(content: Blob, place: Omit<WriteFileOptions, 'data'>): Promise<string> {
  const { Filesystem } = await load();
  const partAt = (start: number) => base64Of(content.slice(start, start + PART_SIZE));
  const { uri } = await Filesystem.writeFile({ ...place, data: await partAt(0) });
  for (let start = PART_SIZE; start < content.size; start += PART_SIZE)
    await Filesystem.appendFile({ ...place, data: await partAt(start) });
  return uri;
}

const base64Of = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '');
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
