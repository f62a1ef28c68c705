/*
 * Ties the components of a scene to one event socket. OnStart creates the socket and may open it.
 * Register, a template in the header, then ends up in BindEvent or BindConnection, which subscribe
 * a guarded call and store under the object's id how to end it. UnRegister runs those stored
 * calls. Before OnStart there is no socket, and connecting or sending does nothing.
 */
#include "sdk/server/socket_connection.h"

#include "engine/core/type_registry.h"

namespace Welkor {

REGISTER_TYPE(SocketConnection, "Welkor.SocketConnection", Component);

void SocketConnection::Describe(Fields& fields) {
  fields("serverAddress", _serverAddress);
  fields("autoConnect", _autoConnect);
}

void SocketConnection::OnStart() {
  // The function reads _socket, which is set only after the constructor returns, so it may not run
  // before Connect. The socket belongs to this component, so capturing this is enough.
  _socket = std::make_unique<EventSocket>(_serverAddress, [this] {
    // The id of the previous connection, so that the server knows which one was lost.
    EventSocket::Query query;
    // Empty before the first connection, so that one is opened without a session.
    if (!_socket->SocketId().empty()) query.emplace_back("session", _socket->SocketId());
    return query;
  });
  // Subscribed before connecting, so the first connection isn't missed.
  _socket->connected.Add(this, &SocketConnection::OnServerConnect);
  if (_autoConnect) Connect();
}

void SocketConnection::Connect() {
  if (_socket) _socket->Open();
}

void SocketConnection::Disconnect() {
  if (_socket) _socket->Close();
}

void SocketConnection::Send(const std::string& eventName, const std::string& json) {
  // Before OnStart the message is dropped, not kept for later.
  if (_socket) _socket->Emit(eventName, json);
}

void SocketConnection::BindEvent(Object& object, const std::string& name,
                                 std::function<void(const std::string&)> call) {
  // Needs the socket; Register has checked for it.
  auto& event = _socket->On(name);
  std::function<void(const EventSocket::Arguments&)> onEvent =
      [call = std::move(call)](const EventSocket::Arguments& arguments) {
        // An event without arguments reads as an empty object, so the message keeps its defaults.
        // Arguments after the first are ignored.
        call(arguments.empty() ? "{}" : arguments[0]);
      };
  uint64_t ticket = event.Add(&object, Guarded(std::move(onEvent)));
  // Holds the event by reference, so it may run only while the socket exists.
  _callbacks[object.Id()].push_back([&event, ticket] { event.Remove(ticket); });
}

void SocketConnection::BindConnection(Object& object, std::function<void(ConnectionEvents)> call) {
  auto bind = [&](auto& event, auto onEvent) {
    uint64_t ticket = event.Add(&object, Guarded(std::move(onEvent)));
    _callbacks[object.Id()].push_back([&event, ticket] { event.Remove(ticket); });
  };
  bind(_socket->connected, std::function([call] { call(ConnectionEvents::Connected); }));
  // The reason that comes with a disconnect or failure is dropped here; handlers learn just the
  // kind of change.
  bind(_socket->disconnected,
       std::function([call](std::string) { call(ConnectionEvents::Disconnected); }));
  bind(_socket->failed, std::function([call](std::string) { call(ConnectionEvents::Error); }));
}

void SocketConnection::UnRegister(const Object& object) {
  auto found = _callbacks.find(object.Id());
  if (found == _callbacks.end()) return;
  for (const auto& end : found->second) end();
  // With the entry gone, Register accepts this object again.
  _callbacks.erase(found);
}

}  // namespace Welkor
