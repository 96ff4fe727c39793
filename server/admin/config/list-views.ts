import { listView } from '../../../domain/admin/config/list-view.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(listView, { scope: 'settings', sort: 'module_view.page.page_name$1' });
