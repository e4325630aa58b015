#include "game/hud/status/KeyHintHUD.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/controls/GameControlDescriptor.h"

namespace
{
const engine::Registration<KeyHintHUD> KEY_HINT_REGISTRATION("KeyHintHUD");
} // namespace

void KeyHintHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Action", &KeyHintHUD::m_Action);
	outType.Field("m_OnlyWithKeys", &KeyHintHUD::m_OnlyWithKeys);
}

void KeyHintHUD::HandleEnabled()
{
	if (engine::Device::IsMobile())
	{
		m_OnlyWithKeys->SetActive(false);
		return;
	}
	const Settings::GameControlDescriptor* control = Settings::Controlls::GetControl(m_Action);
	// The first of the two belongs to gamepads.
	const engine::KeyCode key = control != nullptr ? control->KeyCode2() : engine::KeyCode::None;
	GetComponent<engine::Label>()->SetText(key != engine::KeyCode::None ? std::string(engine::EnumName(key)) : "");
}
