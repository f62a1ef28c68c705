/*
 * Runs authored calls and finds the broken ones without running them. Invoke looks the operation
 * up by name on the target's actual type at each call, and Problems walks described fields with
 * the same lookup.
 */
#include "engine/core/authored_event.h"

#include "engine/core/log.h"

void AuthoredCall::Describe(Fields& fields) {
  fields("target", target);
  fields("operation", operation);
  fields("argument", argument);
  fields("object", object);
}

void AuthoredCall::Invoke(const OperationArgument& carried) const {
  Object* receiver = target.Get();
  if (!receiver) return;
  const TypeInfo* type = TypeRegistry::Of(*receiver);
  const TypeInfo::Operation* call = type ? type->FindOperation(operation) : nullptr;
  if (!call) {
    Log::Error("no operation '" + operation + "' to call", receiver);
    return;
  }
  // The object wins over the written argument, which wins over what the event carries.
  OperationArgument given = carried;
  if (argument) given = *argument;
  if (object) given = object;
  (*call)(*receiver, given);
}

std::vector<std::string> AuthoredCall::Problems(const std::function<void(Fields&)>& describe) {
  struct Checker : Fields {
    std::vector<std::string> problems;

    void Visit(std::string_view name, const FieldType& type, void* value) override {
      // Types are compared by address, before their kind, so that a call is checked as a whole and
      // not walked field by field.
      if (&type == &FieldType::Of<AuthoredCall>()) return Check(*static_cast<AuthoredCall*>(value));
      // Lists whose elements have a kind before List are skipped, so the order of FieldKind
      // matters here.
      if (type.kind == FieldKind::List && type.Element().kind >= FieldKind::List) {
        for (size_t i = 0; i < type.Size(value); ++i)
          Visit(name, type.Element(), type.At(value, i));
      } else if (type.kind == FieldKind::Record) {
        type.Describe(value, *this);
      } else if (type.kind == FieldKind::Owned) {
        if (Object* owned = type.GetObject(value)) owned->Describe(*this);
      }
    }
    void Check(const AuthoredCall& call) {
      const TypeInfo* type = call.target ? TypeRegistry::Of(*call.target) : nullptr;
      // An empty target is no problem, since Invoke skips it too.
      if (!call.target || (type && type->FindOperation(call.operation))) return;
      std::string known = type ? TypeRegistry::Nearest(call.operation, type->OperationNames()) : "";
      problems.push_back("no operation '" + call.operation + "'" +
                         (known.empty() ? "" : "; the nearest is '" + known + "'"));
    }
  } checker;
  describe(checker);
  return std::move(checker.problems);
}
