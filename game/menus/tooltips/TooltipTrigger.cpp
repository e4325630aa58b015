#include "game/menus/tooltips/TooltipTrigger.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "game/menus/tooltips/TooltipManager.h"

#include <algorithm>
#include <cctype>

namespace Tipvane
{

namespace
{

const engine::Registration<TooltipTrigger> TOOLTIP_TRIGGER("TooltipTrigger");
const engine::Registration<TooltipTap> TOOLTIP_TAP("TooltipTap");
const engine::Registration<HideAllTooltips> HIDE_ALL_TOOLTIPS("HideAllTooltips");

// Applies inChange to every field of that name, or adds inNew if there is none.
template <class Field, class Change>
void ChangeField(std::vector<Field>& ioFields, const Field& inNew, Change inChange)
{
	bool isFound = false;
	for (Field& field : ioFields)
	{
		if (field.name == inNew.name)
		{
			inChange(field);
			isFound = true;
		}
	}
	if (!isFound)
	{
		ioFields.push_back(inNew);
	}
}

template <class Field>
bool HasName(const std::vector<Field>& inFields, const std::string& inName)
{
	return std::any_of(inFields.begin(), inFields.end(),
	                   [&inName](const Field& inField) { return inField.name == inName; });
}

// Letters, digits, underscores and all non-ASCII characters.
bool IsOfWord(char inCharacter)
{
	return std::isalnum(static_cast<unsigned char>(inCharacter)) != 0 || inCharacter == '_' ||
	       static_cast<unsigned char>(inCharacter) >= 0x80;
}

// Returns every "%name%" in the text.
std::vector<std::string> FindPlaceholders(const std::string& inText, const std::string& inDelimiter)
{
	std::vector<std::string> found;
	std::size_t begin = inText.find(inDelimiter);
	while (begin != std::string::npos)
	{
		std::size_t end = begin + inDelimiter.size();
		while (end < inText.size() && IsOfWord(inText[end]))
		{
			++end;
		}
		const bool isClosed = inText.compare(end, inDelimiter.size(), inDelimiter) == 0;
		if (isClosed)
		{
			end += inDelimiter.size();
			found.push_back(inText.substr(begin, end - begin));
		}
		begin = inText.find(inDelimiter, isClosed ? end : begin + 1);
	}
	return found;
}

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

// --- Small helpers ---

void TooltipTap::Describe(engine::TypeDescription& outType)
{
	outType.Operation("ButtonPressed", &TooltipTap::ButtonPressed);
}

void TooltipTap::HandleStarted()
{
	m_Trigger = GetComponent<TooltipTrigger>();
}

void TooltipTap::ButtonPressed()
{
	constexpr float SECONDS = 10.0f;
	engine::Log::Warning("ButtonPressed {}", engine::Time::FrameCount());
	if (m_Trigger)
	{
		m_Trigger->Popup(SECONDS);
	}
}

void HideAllTooltips::HandleStarted()
{
	if (auto* button = GetComponent<engine::Button>())
	{
		button->OnClicked.Add(&TooltipManager::HideAll);
	}
}

void ExtensionMethods::FillParameterizedTextFields(std::vector<ParameterizedTextField>& ioFields,
                                                   const std::vector<std::string>& inTexts,
                                                   const std::string& inDelimiter)
{
	std::vector<ParameterizedTextField> found;
	for (const std::string& text : inTexts)
	{
		for (const std::string& placeholder : FindPlaceholders(text, inDelimiter))
		{
			const std::string name = TrimDelimiter(placeholder, inDelimiter);
			found.push_back({name, placeholder, {}});
			ChangeField<ParameterizedTextField>(
			    ioFields, found.back(),
			    [&placeholder](ParameterizedTextField& outField) { outField.placeholder = placeholder; });
		}
	}
	std::erase_if(ioFields, [&found](const ParameterizedTextField& inField) { return !HasName(found, inField.name); });
}

void ExtensionMethods::FillDynamicImageFields(std::vector<DynamicImageField>& ioFields,
                                              const engine::SceneObject& inStyle, const std::string& inDelimiter)
{
	std::vector<DynamicImageField> found;
	for (const DynamicImage* marked : inStyle.GetComponentsInChildren<DynamicImage>(true))
	{
		const engine::Image* image = marked->PlaceholderImage();
		found.push_back({TrimDelimiter(marked->placeholderName, inDelimiter),
		                 image != nullptr ? image->Sprite() : nullptr, nullptr});
		ChangeField<DynamicImageField>(ioFields, found.back(), [](DynamicImageField&) {});
	}
	std::erase_if(ioFields, [&found](const DynamicImageField& inField) { return !HasName(found, inField.name); });
}

void ExtensionMethods::FillDynamicSectionFields(std::vector<DynamicSectionField>& ioFields,
                                                const engine::SceneObject& inStyle, const std::string& inDelimiter)
{
	std::vector<DynamicSectionField> found;
	for (const DynamicSection* marked : inStyle.GetComponentsInChildren<DynamicSection>(true))
	{
		found.push_back({TrimDelimiter(marked->placeholderName, inDelimiter), marked->Holder().IsActiveSelf()});
		ChangeField<DynamicSectionField>(ioFields, found.back(), [](DynamicSectionField&) {});
	}
	std::erase_if(ioFields, [&found](const DynamicSectionField& inField) { return !HasName(found, inField.name); });
}

} // namespace Tipvane
