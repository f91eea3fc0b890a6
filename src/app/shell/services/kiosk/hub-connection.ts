/** What the hub answers to one call; messages without a number only keep the connection alive. */
interface HubMessage {
  /** The call's number. */
  I?: string;
  R?: unknown;
  /** Why the call failed. */
  E?: string;
  /** The connection is ready to be started. */
  S?: number;
}

interface Call {
  resolve(answer: unknown): void;
  reject(failure: Error): void;
}

/** A connection to one SignalR hub, over a web socket. Calls are answered in any order. */
export class HubConnection {
  private readonly calls = new Map<string, Call>();
  private count = 0;

  private constructor(
    private readonly hub: string,
    private readonly socket: WebSocket,
  ) {
    socket.addEventListener('message', ({ data }) => this.receive(JSON.parse(data)));
    socket.addEventListener('close', () => {
      for (const call of this.calls.values()) call.reject(new Error('the hub closed the connection'));
    });
  }

  /** `address` is that of the machine: protocol, host and port. */
  static async open(address: string, hubName: string): Promise<HubConnection> {
    const hub = hubName.toLowerCase(); // as hubs write their own names
    const base = { clientProtocol: '1.5', connectionData: JSON.stringify([{ name: hub }]) };
    const { ConnectionToken: connectionToken } = await request(`${address}/signalr/negotiate`, base);
    const session = { ...base, transport: 'webSockets', connectionToken };
    const socket = new WebSocket(withQuery(`${address.replace('http', 'ws')}/signalr/connect`, session));
    await initialized(socket);
    await request(`${address}/signalr/start`, session);
    return new HubConnection(hub, socket);
  }

  invoke(method: string, ...parameters: unknown[]): Promise<unknown> {
    const number = this.count++;
    return new Promise((resolve, reject) => {
      this.calls.set(String(number), { resolve, reject });
      this.socket.send(JSON.stringify({ H: this.hub, M: method, A: parameters, I: number }));
    });
  }

  close(): void {
    this.socket.close();
  }

  private receive({ I: number, R: answer, E: failure }: HubMessage): void {
    const call = number === undefined ? undefined : this.calls.get(number);
    if (failure === undefined) call?.resolve(answer);
    else call?.reject(new Error(failure));
  }
}

function initialized(socket: WebSocket): Promise<void> {
  return new Promise((resolve, reject) => {
    socket.addEventListener('message', ({ data }) => {
      if ((JSON.parse(data) as HubMessage).S === 1) resolve();
    });
    socket.addEventListener('close', () => reject(new Error('the hub refused the connection')));
  });
}

async function request(address: string, query: Record<string, string>): Promise<Record<string, string>> {
  const response = await fetch(withQuery(address, query));
  if (!response.ok) throw new Error(`the hub answered with status ${response.status}`);
  return response.json();
}

function withQuery(address: string, query: Record<string, string>): string {
  return `${address}?${new URLSearchParams(query)}`;
}
