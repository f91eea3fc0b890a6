/*
 * Keeps an inbox message as it was delivered, without converting any field.
 */
import { BaseModel, type Source } from '../base-model';

/** A message of the inbox. */
export class SessionMMessage extends BaseModel {
  id?: string;
  subject?: string;
  type?: string;
  state?: string;
  weight?: number;
  /**
   * The shape is left open, so narrow it before reading from it.
   */
  image?: unknown;
  /**
   * Text, not a Date; parse it before calculating with it.
   */
  created_at?: string;
  updated_at?: string;

  constructor(source?: Source<SessionMMessage>) {
    super();
    this.initialize(source);
  }
}
