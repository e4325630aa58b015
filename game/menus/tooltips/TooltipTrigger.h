#pragma once

#include "engine/core/Template.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiColor.h"
#include "game/menus/tooltips/Tooltip.h"
#include "game/menus/tooltips/TooltipPlacement.h"

namespace engine
{
class Button;
template <class Record>
class RecordDescription;
} // namespace engine

namespace Tipvane
{

struct ParameterizedTextField
{
	std::string name;
	std::string placeholder; // "%name%"
	std::string value;       // text or text key

	static void Describe(engine::RecordDescription<ParameterizedTextField>& outRecord);
};

struct DynamicImageField
{
	std::string name;
	std::shared_ptr<engine::Sprite> placeholderSprite;
	std::shared_ptr<engine::Sprite> replacementSprite;

	static void Describe(engine::RecordDescription<DynamicImageField>& outRecord);
};

struct DynamicSectionField
{
	std::string name;
	bool isOn = false;

	static void Describe(engine::RecordDescription<DynamicSectionField>& outRecord);
};

// Opens a tooltip when its element is tapped. The next tap anywhere closes it.
class TooltipTrigger final : public engine::Component, public engine::PressTarget
{
public:
	engine::Template tooltipStyle;
	std::vector<ParameterizedTextField> parameterizedTextFields;
	std::vector<DynamicImageField> dynamicImageFields;
	std::vector<DynamicSectionField> dynamicSectionFields;
	engine::Ref<Tipvane::Tooltip> Tooltip;
	engine::UiColor backgroundTint;
	TipPosition tipPosition = TipPosition::TopRightCorner;
	int minTextWidth = 100;
	int maxTextWidth = 200;

	void Initialize();
	void StartHover();
	// Shows the tooltip for that many seconds, without a tap.
	void Popup(float inDuration);
	void ForceHideTooltip();

	void SetText(const std::string& inName, const std::string& inText);
	void SetImage(const std::string& inName, std::shared_ptr<engine::Sprite> inSprite);
	void ToggleSection(const std::string& inName, bool inIsOn);

	void HandleStarted() override { Initialize(); }
	void HandleUpdate() override;
	void HandleDisabled() override;
	void HandlePointerUp(const engine::PointerEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void TurnSectionOn(const std::string& inName) { ToggleSection(inName, true); }
	void TurnSectionOff(const std::string& inName) { ToggleSection(inName, false); }

private:
	static bool IsTouch();
	void PrepareTooltip();
	engine::Task EnableButton();

	bool staysOpen = false; // also if shown for a limited time
	bool neverRotate = false;
	bool isBlocking = false;
	bool openPopup = false;  // a tap has to be handled
	float popupTimer = 0.0f; // runs while a timed tooltip is open
	float popupTime = 2.0f;
	bool isInitialized = false;
	engine::Ref<engine::Button> button;
	bool m_IsButtonHeld = false; // disabled until the end of the frame
	int triggerId = 0;
};

} // namespace Tipvane
