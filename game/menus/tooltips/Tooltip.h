#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{
class Graphic;
class Image;
class Label;
class LayoutElement;
class Sprite;
class UiRect;
} // namespace engine

namespace Tipvane
{

class TooltipTrigger;

// Style of a tooltip, at the root of its template.
class TooltipStyle final : public engine::Component
{
public:
	// Backgrounds, by the position of the tip.
	std::shared_ptr<engine::Sprite> topLeftCorner;
	std::shared_ptr<engine::Sprite> topRightCorner;
	std::shared_ptr<engine::Sprite> bottomLeftCorner;
	std::shared_ptr<engine::Sprite> bottomRightCorner;
	std::shared_ptr<engine::Sprite> topMiddle;
	std::shared_ptr<engine::Sprite> bottomMiddle;
	std::shared_ptr<engine::Sprite> leftMiddle;
	std::shared_ptr<engine::Sprite> rightMiddle;
	int tipOffset = 0;                                    // canvas units from the tooltip's edge to its tip
	engine::Ref<engine::LayoutElement> mainTextContainer; // gets the preferred width of the text

	static void Describe(engine::TypeDescription& outType);
};

// Marks an image of a template that triggers may replace.
class DynamicImage final : public engine::Component
{
public:
	std::string placeholderName;

	engine::Image* PlaceholderImage() const;

	static void Describe(engine::TypeDescription& outType);
};

// Marks a section of a template that triggers may show or hide.
class DynamicSection final : public engine::Component
{
public:
	std::string placeholderName;

	static void Describe(engine::TypeDescription& outType);
};

// Tooltip, created from its template and shared by all triggers that use it. Refilled each time it is shown.
class Tooltip final : public engine::Trackable
{
public:
	struct TextField
	{
		engine::Ref<engine::Label> Text;
		std::string Original; // text with placeholders
	};
	struct ImageField
	{
		engine::Ref<engine::Image> Image;
		std::string Name;
		std::shared_ptr<engine::Sprite> Original;
	};
	struct SectionField
	{
		engine::Ref<engine::SceneObject> SceneObject;
		std::string Name;
	};

	// Encloses the placeholders in texts.
	static inline std::string Delimiter;

	engine::Ref<engine::SceneObject> SceneObject;
	engine::Ref<engine::UiRect> RectTransform;
	engine::Ref<Tipvane::TooltipStyle> TooltipStyle;
	engine::Ref<engine::Image> BackgroundImage;
	std::vector<engine::Ref<engine::Graphic>> Graphics;
	std::vector<TextField> TextFields;
	std::vector<ImageField> ImageFields;
	std::vector<SectionField> SectionFields;
	// Settings of the trigger, as of the latest show.
	bool StaysOpen = false;
	bool NeverRotate = false;
	bool IsBlocking = false;
	engine::Ref<Tipvane::TooltipTrigger> TooltipTrigger; // latest trigger that displayed it
	int CurrentId = 0;                                   // ID of the tapped trigger; 0 while closed

	explicit Tooltip(engine::SceneObject& inObject) : SceneObject(inObject) {}

	void Initialize();
	// Activates the tooltip invisibly to compute its size.
	void WarmUp();
	void Display(float inFadeDuration);
	void Deactivate();
	void ResetParameterizedFields();
	bool IsActive() const;
};

// Removes the delimiters around a name.
std::string TrimDelimiter(const std::string& inText, const std::string& inDelimiter);

} // namespace Tipvane
