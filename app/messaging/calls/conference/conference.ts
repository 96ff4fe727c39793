export interface ParticipantInfo {
  readonly participantId: string;
  readonly displayName: string;
}

export interface ConferenceListener {
  participantJoined(participantId: string): void;
  participantLeft(participantId: string): void;
  /** The user has left the conference. */
  left(): void;
}

/** What carries a call's sound and picture. */
export interface Conference {
  start(container: HTMLElement, listener: ConferenceListener): Promise<void>;
  /** The others. */
  participantsInfo(): ParticipantInfo[];
  /** The user included. */
  numberOfParticipants(): number;
  /** Releases the camera, the microphone and all connections. */
  dispose(): void;
}
