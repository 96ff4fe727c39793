export { PaymentGateway } from './payments/payment-gateway.ts';
export { StoreFrameComponent } from './store/store-frame.component.ts';
