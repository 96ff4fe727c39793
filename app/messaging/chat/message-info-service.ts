import { inject, Injectable } from '@angular/core';
import type { MessageStatusReply } from '../../../domain/messaging/chat/conversation.ts';
import { AuthService } from '../../core/rest/auth-service.ts';

@Injectable({ providedIn: 'root' })
export class MessageInfoService {
  readonly #rest = inject(AuthService);

  messageStatusInfo(id: number): Promise<MessageStatusReply> {
    return this.#rest.read<MessageStatusReply>(`api/v1/message/${id}`, { quiet: true });
  }
}
