#pragma once

#include <vector>

#include "engine/navigation/crowd_agent.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/navigation/path_follower.h"

class DetourAvoidance;

// Runs all agents once a frame, in the order in which they joined.
class NavigationWorld {
 public:
  static void Join(PathFollower& follower);
  static void Join(CrowdAgent& agent);
  static void Leave(const Component& agent);
  static void Frame();

 private:
  static void Run(PathFollower& follower, int& plansLeft);
  static void Plan(CrowdAgent& agent, int& plansLeft);
  static void Steer(CrowdAgent& agent, DetourAvoidance& avoidance);
};
