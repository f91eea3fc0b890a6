/** A setting that the restaurant's staff changes in the content service. Each reader decides whether `isActive` matters. */
export class AdminOption {
  createdAt?: string;
  id?: string | number;
  isActive?: boolean;
  name: string;
  updatedAt?: string;
  value: string;

  constructor({ createdAt, id, isActive, name, updatedAt, value }: AdminOption) {
    this.createdAt = createdAt;
    this.id = id;
    this.isActive = isActive;
    this.name = name;
    this.updatedAt = updatedAt;
    this.value = value;
  }
}
