#pragma once

#include "engine/ui/button.h"

namespace WelkorTest {

// A developers' room with a button for each ad. Once it has opened, no ad waits for its time.
class TestScene : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;  // the services are running by then

 private:
  Ref<Button> _btnTestShowInterstitial, _btnTestShowRewarded, _btnTestShowCollap,
      _btnTestHideCollap, _btnShowRate;
};

}  // namespace WelkorTest
