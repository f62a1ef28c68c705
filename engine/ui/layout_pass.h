#pragma once

class Component;
class LayoutGroup;

// Brings every layout that has changed up to date, outer ones before inner ones.
class LayoutPass {
 public:
  static void Join(LayoutGroup& group);
  static void Leave(LayoutGroup& group);
  static void MarkAround(const Component& content);  // what it wants has changed
  static void Run();
};
