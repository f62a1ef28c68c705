#pragma once

#include "engine/ui/button.h"

namespace WelkorTest {

// A developers' room with a button for each ad. From then on no ad waits for anything.
class TestScene : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;  // by then the services run

 private:
  Ref<Button> _btnTestShowInterstitial, _btnTestShowRewarded, _btnTestShowCollap,
      _btnTestHideCollap, _btnShowRate;
};

}  // namespace WelkorTest
