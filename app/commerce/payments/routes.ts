import { settingsRoute } from '../../framework/settings/settings.ts';
import { paymentGatewaySettings } from './payment-gateway-settings.ts';

export default [settingsRoute(paymentGatewaySettings)];
