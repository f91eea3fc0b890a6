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

/** A connection to one SignalR hub, over a web socket, in the classic protocol (1.5), not that of ASP.NET Core. Calls are answered in any order. */
export class HubConnection {
  private readonly calls = new Map<string, Call>();
  private count = 0;

  private constructor(
    private readonly hub: string,
    private readonly socket: WebSocket,
    signal: AbortSignal,
  ) {
    socket.addEventListener('message', ({ data }) => this.receive(JSON.parse(data)));
    onEnd(socket, signal, (reason) => this.calls.forEach((call) => call.reject(reason)));
  }

  /** `address` is that of the machine: protocol, host and port. `signal` ends the connection, and all that waits for it. */
  static async open(address: string, hubName: string, signal: AbortSignal): Promise<HubConnection> {
    const hub = hubName.toLowerCase(); // as hubs write their own names
    const base = { clientProtocol: '1.5', connectionData: JSON.stringify([{ name: hub }]) };
    const { ConnectionToken: connectionToken } = await request(`${address}/signalr/negotiate`, base, signal);
    const session = { ...base, transport: 'webSockets', connectionToken };
    const socket = new WebSocket(withQuery(`${address.replace('http', 'ws')}/signalr/connect`, session));
    try {
      await initialized(socket, signal);
      await request(`${address}/signalr/start`, session, signal);
    } catch (failure) {
      socket.close();
      throw failure;
    }
    return new HubConnection(hub, socket, signal);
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

function onEnd(socket: WebSocket, signal: AbortSignal, ended: (reason: Error) => void): void {
  socket.addEventListener('close', () => ended(new Error('the hub closed the connection')));
  signal.addEventListener('abort', () => ended(signal.reason));
}

function initialized(socket: WebSocket, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    socket.addEventListener('message', ({ data }) => {
      if ((JSON.parse(data) as HubMessage).S === 1) resolve();
    });
    onEnd(socket, signal, reject);
  });
}

async function request(
  address: string,
  query: Record<string, string>,
  signal: AbortSignal,
): Promise<Record<string, string>> {
  const response = await fetch(withQuery(address, query), { signal });
  if (!response.ok) throw new Error(`the hub answered with status ${response.status}`);
  return response.json();
}

function withQuery(address: string, query: Record<string, string>): string {
  return `${address}?${new URLSearchParams(query)}`;
}
