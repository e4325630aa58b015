#pragma once

#include "engine/core/Component.h"
#include "game/settings/controls/ActionControlType.h"

#include <string>

// Writes on the label beside it which key presses an action, or which button of a gamepad. Where there are no keys,
// what it belongs to is not shown: buttons for thumbs tell the same.
class KeyHintHUD final : public engine::Component
{
public:
	// Which it is on the device in use; empty when it has none.
	static std::string NameOf(Settings::ActionControlType inAction);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleUpdate() override;

private:
	void ShowKey();

	Settings::ActionControlType m_Action{};
	engine::Ref<engine::SceneObject> m_OnlyWithKeys;
	bool m_IsForGamepad = false;
};
