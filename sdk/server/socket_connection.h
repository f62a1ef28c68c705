#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/net/event_socket.h"
#include "engine/scene/component.h"

namespace Welkor {

// What a handler throws is logged. The connection goes on, and others still get their news.
template <class... Args>
std::function<void(Args...)> Guarded(std::function<void(Args...)> call) {
  return [call = std::move(call)](Args... args) {
    try {
      call(args...);
    } catch (const std::exception& error) {
      ::Log::Error(std::string("handling a message of the game server failed: ") + error.what());
    }
  };
}

enum class ConnectionEvents { Connected, Disconnected, Error };

// A lasting connection to a game server. A message is a plain type that names its event:
//   struct CSMyRank { static constexpr char EventIO[] = "my_rank"; void Describe(Fields&); };
class SocketConnection : public Component {
 public:
  void Connect();  // once; a lost connection opens again by itself
  void Disconnect();
  bool IsConnected() const { return _socket && _socket->IsConnected(); }

  template <class Message>
  void Send(Message message) {
    Send(Message::EventIO, JsonFields::WriteText(JsonFields::Describing(message), -1));
  }
  void Send(const std::string& eventName, const std::string& json);

  // Calls these methods of an object, each for the event of its message type, or for changes of the
  // connection. They end with the object. A second call for the same object does nothing.
  //   connection.Register(this, &Board::OnRank, &Board::OnConnection);
  template <class T, class... Methods>
  void Register(T* object, Methods... methods) {
    if (!object || !_socket || _callbacks.contains(object->Id())) return;
    _callbacks[object->Id()];
    (Bind(object, methods), ...);
  }
  void UnRegister(const Object& object);

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override { Disconnect(); }

 protected:
  virtual void OnServerConnect() {}  // also after a lost connection

 private:
  template <class T, class C, class Message>
  void Bind(T* object, void (C::*method)(const Message&)) {
    BindEvent(*object, Message::EventIO, [object, method](const std::string& json) {
      Message message;
      auto problems =
          JsonFields::ReadText(json, JsonFields::Describing(message), JsonFields::Unknown::Skip);
      if (!problems.empty() && problems[0].field.empty())
        throw std::runtime_error(problems[0].message);
      (object->*method)(message);
    });
  }
  template <class T, class C>
  void Bind(T* object, void (C::*method)(ConnectionEvents)) {
    BindConnection(*object, [object, method](ConnectionEvents event) { (object->*method)(event); });
  }
  void BindEvent(Object& object, const std::string& name,
                 std::function<void(const std::string& json)> call);
  void BindConnection(Object& object, std::function<void(ConnectionEvents)> call);

  std::string _serverAddress = "http://localhost:8888/socket.io/";
  bool _autoConnect = true;
  std::unique_ptr<EventSocket> _socket;
  std::map<uint32_t, std::vector<std::function<void()>>> _callbacks;  // by object: unsubscribe it
};

}  // namespace Welkor
