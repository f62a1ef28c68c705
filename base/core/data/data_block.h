#pragma once

#include <memory>
#include <vector>

#include "base/core/components/mono_callback.h"
#include "base/core/data/data_file_handler.h"
#include "base/core/data/data_value.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace Parlex {

// A class of save blocks. All are known from the program's start, whether loaded or not.
struct DataBlockType {
  DataBlockType(std::string (*typeName)(), void (*loadBlock)())
      : name(typeName), load(loadBlock), next(std::exchange(first, this)) {}

  std::string (*name)();  // "Game.Data_Currency"
  void (*load)();
  const DataBlockType* next;
  static inline constinit const DataBlockType* first = nullptr;
};

struct DataBlockRules {
  using Hub = MonoCallback;
  static BlockFolder& Folder() { return DataFileHandler::Folder(); }
};

// State that outlives the game: one object per class, loaded at its first use and written when
// the application is paused and when it quits. T names its fields in Describe and makes the
// missing ones in Init, after this one's Init.
template <class T, class Rules = DataBlockRules>
class DataBlock : public Object {
 public:
  static T& Instance() {
    static_cast<void>(&s_type);  // its use makes the class known
    State& state = *s_state;
    if (state.live) return *state.live;
    // It is the instance before its Init runs: blocks ask for each other there.
    state.live = std::make_unique<T>();
    T& block = *state.live;
    Rules::Folder().Load(FileName(), [&block](Fields& fields) { block.Describe(fields); });
    block.Init();
    return block;
  }

  static void Save() {
    T& block = Instance();
    Rules::Folder().Save(FileName(), [&block](Fields& fields) { block.Describe(fields); });
  }

  // The next use starts with defaults. What the game still holds of the old block stays readable.
  static void Delete() {
    Drop();
    Rules::Folder().Delete(FileName());
  }

  virtual void Init() {
    Ref<typename Rules::Hub> hub = Rules::Hub::SafeInstance();
    if (!hub) return;
    hub->EventApplicationPause.Add(this, &DataBlock::OnApplicationPause);
    hub->EventApplicationQuit.Add(this, &DataBlock::SaveSafely);
  }

 protected:
  static void Drop() {
    if (s_state->live) s_state->deleted.push_back(std::move(s_state->live));
  }

 private:
  struct State {
    std::unique_ptr<T> live;
    std::vector<std::unique_ptr<T>> deleted;
  };

  // "Game.Data_Currency"
  static const std::string& FileName() {
    static const std::string& name = *new std::string(FieldTypeName<T>());
    return name;
  }

  void OnApplicationPause(bool paused) {
    if (paused) SaveSafely();
  }
  // One block's failure must not cost the others their save. A deleted block still sees to it that
  // there is a new one.
  void SaveSafely() {
    if (s_state->live && s_state->live.get() != this) return;
    try {
      Save();
    } catch (const std::exception& error) {
      Log::Error(FileName() + " is not saved: " + error.what());
    }
  }

  static inline const DataBlockType s_type{&FieldTypeName<T>, [] { Instance(); }};
  static inline RunStatic<State> s_state;
};

}  // namespace Parlex
