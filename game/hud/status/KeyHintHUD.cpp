#include "game/hud/status/KeyHintHUD.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "game/core/text/TextBase.h"
#include "game/input/actions/ControllRemapper.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/controls/GameControlDescriptor.h"

#include <cctype>

using Settings::Controlls;

namespace
{
const engine::Registration<KeyHintHUD> KEY_HINT_REGISTRATION("KeyHintHUD");

// As it stands on the key: "1" for Digit1, "Left Shift" for LeftShift. Languages have their own names for some.
std::string Caption(engine::KeyCode inKey)
{
	std::string_view name = engine::EnumName(inKey);
	if (const auto text = TextLocalization::TextBase::GetRaw("Key_" + std::string(name)))
	{
		return *text;
	}
	constexpr std::string_view DIGIT = "Digit";
	if (name.starts_with(DIGIT))
	{
		name.remove_prefix(DIGIT.size());
	}
	std::string caption;
	for (const char letter : name)
	{
		if (!caption.empty() && std::isupper(static_cast<unsigned char>(letter)) != 0)
		{
			caption += ' ';
		}
		caption += letter;
	}
	return caption;
}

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
	ShowKey();
}

void KeyHintHUD::HandleUpdate()
{
	if (!engine::Device::IsMobile() && m_IsForGamepad != engine::Input::UsesGamepad())
	{
		ShowKey();
	}
}

void KeyHintHUD::ShowKey()
{
	m_IsForGamepad = engine::Input::UsesGamepad();
	GetComponent<engine::Label>()->SetText(NameOf(m_Action));
}

std::string KeyHintHUD::NameOf(Settings::ActionControlType inAction)
{
	const Settings::GameControlDescriptor* control = Controlls::GetControl(inAction);
	std::string name;
	if (control != nullptr)
	{
		// The first of the two belongs to gamepads.
		const bool isForGamepad = engine::Input::UsesGamepad();
		name = isForGamepad ? ControllRemapper::NameOnGamepad(control->KeyCode1()) : "";
		if (name.empty() && isForGamepad)
		{
			name = ControllRemapper::NameOnGamepad(control->JoyStickAxis1(), control->JoyStickAxisMultiplier1());
		}
		if (name.empty() && control->KeyCode2() != engine::KeyCode::None)
		{
			name = Caption(control->KeyCode2());
		}
	}
	return name;
}
