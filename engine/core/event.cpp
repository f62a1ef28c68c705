#include "engine/core/event.h"

uint64_t HandlerList::NextTicket() {
  static uint64_t last = 0;
  return ++last;
}

void HandlerList::Node::OnOwnerEnded() {
  ownerEnded = true;
  if (left == 0) list->Leave(*this);
}

void HandlerList::Append(std::unique_ptr<Node> owned, Object* owner) {
  if (owner && !owner->IsAlive()) return;
  Node* node = owned.release();
  node->list = this;
  node->joined = ++_changes;
  node->previous = _last;
  (_last ? _last->next : _first) = node;
  _last = node;
  Node*& lastEqual = _lastEqual[node->key];
  node->previousEqual = lastEqual;
  lastEqual = node;
  if (owner) node->LinkTo(*owner);
  ++_count;
}

bool HandlerList::RemoveLast(const HandlerKey& key) {
  auto found = _lastEqual.find(key);
  if (found == _lastEqual.end()) return false;
  Leave(*found->second);
  return true;
}

void HandlerList::Leave(Node& node) {
  node.left = ++_changes;
  --_count;
  auto found = _lastEqual.find(node.key);
  if (found->second == &node) {
    if (node.previousEqual)
      found->second = node.previousEqual;
    else
      _lastEqual.erase(found);
  } else {
    Node* later = found->second;
    while (later->previousEqual != &node) later = later->previousEqual;
    later->previousEqual = node.previousEqual;
  }
  if (_walk) {
    _hasLeft = true;  // a running walk may still have to call it
  } else {
    TakeOut(node);
    delete &node;
  }
}

void HandlerList::TakeOut(Node& node) {
  (node.previous ? node.previous->next : _first) = node.next;
  (node.next ? node.next->previous : _last) = node.previous;
}

void HandlerList::FreeChain(Node* first) {
  while (Node* node = first) {
    first = node->next;
    delete node;
  }
}

// What a closure owns is freed with it and may then remove other handlers. So closures are freed
// only when the walk over the list is done.
void HandlerList::FreeAllLeft() {
  _hasLeft = false;
  Node* gone = nullptr;
  for (Node* node = _last; node;) {
    Node* previous = node->previous;
    if (node->left != 0) {
      TakeOut(*node);
      node->next = std::exchange(gone, node);
    }
    node = previous;
  }
  FreeChain(gone);
}

void HandlerList::Clear() {
  Walk walk(*this);  // keeps the handlers until all have left
  for (Node* node = _first; node; node = node->next)
    if (node->left == 0) Leave(*node);
}

HandlerList::~HandlerList() {
  Walk* outermost = nullptr;
  for (Walk* walk = _walk; walk; walk = walk->_outer) {
    walk->_list = nullptr;
    outermost = walk;
  }
  for (Node* node = _first; node; node = node->next) node->Unlink();
  _lastEqual.clear();  // what the closures own may still try to remove others
  // A handler may be destroying the very event that calls it: its closure stays until it returns.
  if (outermost)
    outermost->_orphans = _first;
  else
    FreeChain(_first);
}

HandlerList::Walk::Walk(HandlerList& list)
    : _list(&list), _outer(list._walk), _began(list._changes) {
  list._walk = this;
}

HandlerList::Walk::~Walk() {
  FreeChain(_orphans);
  if (!_list) return;
  _list->_walk = _outer;
  if (!_outer && _list->_hasLeft) _list->FreeAllLeft();
}

HandlerList::Node* HandlerList::Walk::Next() {
  if (!_list) return nullptr;
  for (Node* node = _last ? _last->next : _list->_first; node; node = node->next) {
    if (node->joined > _began) return nullptr;
    _last = node;
    if (!node->ownerEnded && (node->left == 0 || node->left > _began)) return node;
  }
  return nullptr;
}
