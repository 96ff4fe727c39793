import { inject, Injectable } from '@angular/core';
import { lastValueFrom } from 'rxjs';
import type { MessageStatusReply } from '../../../domain/messaging/chat/conversation.ts';
import { AuthService } from '../../core/rest/auth-service.ts';

@Injectable({ providedIn: 'root' })
export class MessageInfoService {
  readonly #rest = inject(AuthService);

  messageStatusInfo(id: number): Promise<MessageStatusReply> {
    return lastValueFrom(this.#rest.getStaticApiCall<MessageStatusReply>(`api/v1/message/${id}`));
  }
}
