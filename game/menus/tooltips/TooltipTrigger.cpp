#include "game/menus/tooltips/TooltipTrigger.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "game/menus/tooltips/ChangeField.h"
#include "game/menus/tooltips/TooltipManager.h"

#include <algorithm>

namespace Tipvane
{

namespace
{

const engine::Registration<TooltipTrigger> TOOLTIP_TRIGGER("TooltipTrigger");

} // namespace

void ParameterizedTextField::Describe(engine::RecordDescription<ParameterizedTextField>& outRecord)
{
	outRecord.Field("name", &ParameterizedTextField::name);
	outRecord.Field("placeholder", &ParameterizedTextField::placeholder);
	outRecord.Field("value", &ParameterizedTextField::value);
}

void DynamicImageField::Describe(engine::RecordDescription<DynamicImageField>& outRecord)
{
	outRecord.Field("name", &DynamicImageField::name);
	outRecord.Field("placeholderSprite", &DynamicImageField::placeholderSprite);
	outRecord.Field("replacementSprite", &DynamicImageField::replacementSprite);
}

void DynamicSectionField::Describe(engine::RecordDescription<DynamicSectionField>& outRecord)
{
	outRecord.Field("name", &DynamicSectionField::name);
	outRecord.Field("isOn", &DynamicSectionField::isOn);
}

void TooltipTrigger::Describe(engine::TypeDescription& outType)
{
	outType.Field("tooltipStyle", &TooltipTrigger::tooltipStyle);
	outType.Field("parameterizedTextFields", &TooltipTrigger::parameterizedTextFields);
	outType.Field("dynamicImageFields", &TooltipTrigger::dynamicImageFields);
	outType.Field("dynamicSectionFields", &TooltipTrigger::dynamicSectionFields);
	outType.Field("backgroundTint", &TooltipTrigger::backgroundTint);
	outType.Field("tipPosition", &TooltipTrigger::tipPosition);
	outType.Field("minTextWidth", &TooltipTrigger::minTextWidth);
	outType.Field("maxTextWidth", &TooltipTrigger::maxTextWidth);
	outType.Field("staysOpen", &TooltipTrigger::staysOpen);
	outType.Field("neverRotate", &TooltipTrigger::neverRotate);
	outType.Field("isBlocking", &TooltipTrigger::isBlocking);
	outType.Field("popupTime", &TooltipTrigger::popupTime);
}

void TooltipTrigger::Initialize()
{
	TooltipManager* manager = TooltipManager::Instance();
	if (isInitialized || manager == nullptr || !manager->GuiCanvas)
	{
		return;
	}
	triggerId = InstanceId();
	if (tooltipStyle)
	{
		Tooltip = manager->FindTooltip(tooltipStyle);
	}
	button = GetComponent<engine::Button>();
	openPopup = false;
	isInitialized = true;
}

void TooltipTrigger::HandlePointerUp(const engine::PointerEvent& inEvent)
{
	// The pressed element gets the release event, wherever the finger is by then.
	openPopup |= inEvent.Hit && inEvent.Hit->IsInSubtreeOf(Holder());
}

bool TooltipTrigger::IsTouch()
{
	const std::vector<engine::Touch>& touches = engine::Input::Touches();
	return touches.empty() ? engine::Input::WentUp(engine::KeyCode::MouseLeft)
	                       : touches.size() == 1 && touches.front().Phase == engine::TouchPhase::Ended;
}

void TooltipTrigger::HandleUpdate()
{
	const TooltipManager* manager = TooltipManager::Instance();
	if (manager == nullptr)
	{
		return;
	}
	if (Tooltip && Tooltip->IsActive() && Tooltip->TooltipTrigger == this && !openPopup && IsTouch() &&
	    manager->isBeingShow != Tooltip)
	{
		Tooltip->Deactivate();
	}
	if (std::exchange(openPopup, false) && Tooltip)
	{
		if (Tooltip->CurrentId == triggerId)
		{
			Tooltip->Deactivate();
			return;
		}
		StartHover();
		Tooltip->CurrentId = triggerId;
	}
	if (popupTimer > 0.0f)
	{
		popupTimer += static_cast<float>(engine::Time::UnscaledDelta());
		if (popupTimer > popupTime && Tooltip && !Tooltip->StaysOpen)
		{
			popupTimer = 0.0f;
			Tooltip->Deactivate();
		}
	}
}

void TooltipTrigger::HandleDisabled()
{
	// Otherwise its tooltip would stay open and its button disabled.
	TooltipManager* manager = Tooltip ? TooltipManager::Instance() : nullptr;
	if (manager != nullptr && (Tooltip->TooltipTrigger == this || Tooltip->CurrentId == triggerId))
	{
		if (manager->isBeingShow == Tooltip)
		{
			manager->isBeingShow = nullptr;
		}
		Tooltip->Deactivate();
	}
	popupTimer = 0.0f;
	if (std::exchange(m_IsButtonHeld, false) && button)
	{
		button->SetInteractable(true);
	}
}

void TooltipTrigger::PrepareTooltip()
{
	maxTextWidth = std::max(maxTextWidth, minTextWidth);
	if (!Tooltip)
	{
		return;
	}
	Tooltip->WarmUp();
	Tooltip->StaysOpen = staysOpen;
	Tooltip->NeverRotate = neverRotate;
	Tooltip->IsBlocking = isBlocking;
}

void TooltipTrigger::StartHover()
{
	const TooltipManager* manager = TooltipManager::Instance();
	if (manager == nullptr || !manager->tooltipsEnabled)
	{
		return;
	}
	PrepareTooltip();
	if (Tooltip)
	{
		Tooltip->ResetParameterizedFields();
	}
	TooltipManager::SetTextAndSize(*this);
	StartTask(TooltipManager::Show(this));
}

void TooltipTrigger::Popup(float inDuration)
{
	const TooltipManager* manager = TooltipManager::Instance();
	if (manager == nullptr || !manager->tooltipsEnabled || popupTimer > 0.0f || manager->BlockingTooltip)
	{
		return;
	}
	Initialize();
	PrepareTooltip();
	TooltipManager::SetTextAndSize(*this);
	StartTask(TooltipManager::Show(this));
	popupTimer = 0.001f;
	popupTime = inDuration;
}

void TooltipTrigger::ForceHideTooltip()
{
	if (!Tooltip)
	{
		return;
	}
	// The press that closes the tooltip must not also click the button.
	if (button && button->IsInteractable() && Tooltip->IsActive() && IsRunning())
	{
		m_IsButtonHeld = true;
		button->SetInteractable(false);
		StartTask(EnableButton());
	}
	Tooltip->Deactivate();
}

engine::Task TooltipTrigger::EnableButton()
{
	co_await engine::EndOfFrame();
	if (std::exchange(m_IsButtonHeld, false) && button)
	{
		button->SetInteractable(true);
	}
}

void TooltipTrigger::SetText(const std::string& inName, const std::string& inText)
{
	const std::string delimiter = TooltipManager::TextFieldDelimiter;
	ChangeField<ParameterizedTextField>(parameterizedTextFields, {inName, delimiter + inName + delimiter, inText},
	                                    [&inText](ParameterizedTextField& outField) { outField.value = inText; });
}

void TooltipTrigger::SetImage(const std::string& inName, std::shared_ptr<engine::Sprite> inSprite)
{
	ChangeField<DynamicImageField>(dynamicImageFields, {inName, nullptr, inSprite},
	                               [&inSprite](DynamicImageField& outField) { outField.replacementSprite = inSprite; });
}

void TooltipTrigger::ToggleSection(const std::string& inName, bool inIsOn)
{
	ChangeField<DynamicSectionField>(dynamicSectionFields, {inName, inIsOn},
	                                 [inIsOn](DynamicSectionField& outField) { outField.isOn = inIsOn; });
}

} // namespace Tipvane
