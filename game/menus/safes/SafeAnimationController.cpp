#include "game/menus/safes/SafeAnimationController.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/ui/EventSystem.h"
#include "game/menus/safes/MenuDrill.h"
#include "game/menus/safes/MenuSafe.h"
#include "game/menus/widgets/UiTools.h"

namespace
{

const engine::Registration<SafeAnimationController> SAFE_ANIMATION_CONTROLLER("SafeAnimationController");

} // namespace

void SafeAnimationController::Describe(engine::TypeDescription& outType)
{
	outType.Field("_cameraAnimator", &SafeAnimationController::_cameraAnimator);
	outType.Field("_drill", &SafeAnimationController::_drill);
}

void SafeAnimationController::HandleEnabled()
{
	Listen(engine::Scenes::OnLoaded, &SafeAnimationController::HandleSceneLoaded);
	IsSkipable = false;
}

void SafeAnimationController::HandleSceneLoaded(const std::string& inName)
{
	if (inName.find("safe_") != std::string::npos)
	{
		_safe = engine::FindComponent<MenuSafe>();
		IsSkipable = true;
	}
}

void SafeAnimationController::HandleUpdate()
{
	const bool isWanted = Ui::Common::UiTools::IsNewTap(false) || engine::EventSystem::IsSubmitPressed();
	if (IsSkipable && isWanted && _drill->IsDrilling())
	{
		SkipAnimation();
	}
}

void SafeAnimationController::SkipAnimation()
{
	_cameraAnimator->Play("CamAnimation", 1.0f);
	_safe->OnSkipAnimation();
	_drill->HurryUp();
	IsSkipable = false;
}
