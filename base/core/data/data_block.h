#pragma once

#include <memory>
#include <vector>

#include "base/core/data/data_file_handler.h"
#include "base/core/data/data_value.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace Parlex {

// A class of save blocks. All are known from the program's start, whether loaded or not.
struct DataBlockType {
  DataBlockType(std::string (*typeName)(), std::string (*filePath)(), void (*loadBlock)(),
                void (*handInBlock)())
      : name(typeName),
        file(filePath),
        load(loadBlock),
        handIn(handInBlock),
        next(std::exchange(first, this)) {}

  std::string (*name)();  // "Game.Data_Currency"
  std::string (*file)();  // "Parlex.Data/Game.Data_Currency"
  void (*load)();
  void (*handIn)();  // for a commit, when it is loaded
  const DataBlockType* next;
  static inline constinit const DataBlockType* first = nullptr;
};

struct DataBlockRules {
  static BlockFolder& Folder() { return DataFileHandler::Folder(); }
};

// State that outlives the game: one object per class, loaded at its first use and written with all
// others. T names its fields in Describe and makes the missing ones in Init.
template <class T, class Rules = DataBlockRules>
class DataBlock : public Object {
 public:
  static T& Instance() {
    static_cast<void>(&s_type);  // its use makes the class known
    State& state = *s_state;
    if (state.live) return *state.live;
    // The block is registered before its Init runs, because blocks ask for each other in there.
    state.live = std::make_unique<T>();
    T& block = *state.live;
    Rules::Folder().Load(FileName(), [&block](Fields& fields) { block.Describe(fields); });
    block.Init();
    return block;
  }

  // Asks for a commit at the end of this frame, so that both sides of a trade are written together.
  static void Save() { Commit::Ask(); }

  // The next use starts with defaults. What the game still holds of the old block stays readable.
  static void Delete() {
    Drop();
    Rules::Folder().Delete(FileName());
  }

  virtual void Init() {}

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

  // After Delete this writes a new block with defaults.
  static void HandIn() {
    if (!s_state->live && s_state->deleted.empty()) return;
    T& block = Instance();
    Rules::Folder().HandIn(FileName(), [&block](Fields& fields) { block.Describe(fields); });
  }

  static inline const DataBlockType s_type{&FieldTypeName<T>,
                                           [] { return Rules::Folder().NameOf(FileName()); },
                                           [] { Instance(); }, &HandIn};
  static inline RunStatic<State> s_state;
};

}  // namespace Parlex
