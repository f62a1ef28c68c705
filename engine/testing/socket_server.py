"""A Socket.IO server for tests: python3 socket_server.py PORT (0: the system chooses).

Writes one JSON list a line for all that happens: ["port", n], ["connect", query],
["disconnect"], [event name, data]. Reads commands the same way: ["emit", name, data],
["raw", text] (a message as it is), ["drop"] (ends every connection).
It pings each second and drops who stays silent for one more.
"""

import asyncio
import json
import socket
import sys

import socketio
from aiohttp import web

server = socketio.AsyncServer(async_mode="aiohttp", ping_interval=1, ping_timeout=1)
connected = set()


def tell(*parts):
    print(json.dumps(parts, separators=(",", ":")), flush=True)


@server.event
async def connect(sid, environ):
    connected.add(sid)
    tell("connect", environ["QUERY_STRING"])


@server.event
async def disconnect(sid):
    connected.discard(sid)
    tell("disconnect")


@server.on("*")
async def anything(name, sid, data=None):
    tell(name, data)


async def obey(command):
    if command[0] == "emit":
        await server.emit(command[1], command[2])
    elif command[0] == "raw":
        for sid in list(connected):
            await server.eio.send(server.manager.eio_sid_from_sid(sid, "/"), command[1])
    elif command[0] == "drop":
        for sid in list(connected):
            await server.disconnect(sid)


async def main():
    listener = socket.socket()
    listener.setsockopt(socket.SOL_SOCKET, socket.SO_REUSEADDR, 1)
    listener.bind(("127.0.0.1", int(sys.argv[1])))
    application = web.Application()
    server.attach(application)
    runner = web.AppRunner(application)
    await runner.setup()
    await web.SockSite(runner, listener).start()
    tell("port", listener.getsockname()[1])
    loop = asyncio.get_running_loop()
    while line := await loop.run_in_executor(None, sys.stdin.readline):
        await obey(json.loads(line))


asyncio.run(main())
