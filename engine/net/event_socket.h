#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/event.h"

// A standing connection to a Socket.IO server that carries named events with JSON, both ways.
// A lost connection is opened again by itself. Everything is raised on the main thread.
class EventSocket : public Object {
 public:
  using Query = std::vector<std::pair<std::string, std::string>>;
  using Arguments = std::vector<std::string>;  // each a JSON text

  // An http, https, ws or wss address; without a path it is /socket.io/. The query is asked
  // for anew each time it connects.
  explicit EventSocket(std::string address, std::function<Query()> query = {});
  ~EventSocket() override;

  void Open();  // once; it then keeps connecting until Close
  void Close();

  bool IsConnected() const;
  const std::string& SocketId() const;  // given by the server at each connect

  // Sends an event with one JSON value. False when unconnected: nothing is kept for later.
  bool Emit(const std::string& name, const std::string& json);

  Event<const Arguments&>& On(const std::string& name);

  Event<> connected;                // after every connect, also the later ones
  Event<std::string> disconnected;  // why
  Event<std::string> failed;        // a connect that did not succeed, or a refusal by the server

 private:
  struct Link;
  std::shared_ptr<Link> _link;
};
