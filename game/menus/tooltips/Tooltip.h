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

// Stands at the root of a bubble's template and says what it is made of.
class TooltipStyle final : public engine::Component
{
public:
	// The background with its tip there.
	std::shared_ptr<engine::Sprite> topLeftCorner;
	std::shared_ptr<engine::Sprite> topRightCorner;
	std::shared_ptr<engine::Sprite> bottomLeftCorner;
	std::shared_ptr<engine::Sprite> bottomRightCorner;
	std::shared_ptr<engine::Sprite> topMiddle;
	std::shared_ptr<engine::Sprite> bottomMiddle;
	std::shared_ptr<engine::Sprite> leftMiddle;
	std::shared_ptr<engine::Sprite> rightMiddle;
	int tipOffset = 0;                                    // canvas units from the bubble's edge to its tip
	engine::Ref<engine::LayoutElement> mainTextContainer; // its preferred width is that of the text

	static void Describe(engine::TypeDescription& outType);
};

// Marks a picture of a template that triggers may replace.
class DynamicImage final : public engine::Component
{
public:
	std::string placeholderName;

	engine::Image* PlaceholderImage() const;

	static void Describe(engine::TypeDescription& outType);
};

// Marks a part of a template that triggers may switch on and off.
class DynamicSection final : public engine::Component
{
public:
	std::string placeholderName;

	static void Describe(engine::TypeDescription& outType);
};

// One bubble, made from its template and shared by all triggers that use it. Each show fills it anew.
class Tooltip final : public engine::Trackable
{
public:
	struct TextField
	{
		engine::Ref<engine::Label> Text;
		std::string Original; // with its placeholders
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

	// Before and after a name in a text that is to be replaced.
	static inline std::string Delimiter;

	engine::Ref<engine::SceneObject> SceneObject;
	engine::Ref<engine::UiRect> RectTransform;
	engine::Ref<Tipvane::TooltipStyle> TooltipStyle;
	engine::Ref<engine::Image> BackgroundImage;
	std::vector<engine::Ref<engine::Graphic>> Graphics;
	std::vector<TextField> TextFields;
	std::vector<ImageField> ImageFields;
	std::vector<SectionField> SectionFields;
	// Of the trigger, as of the latest show.
	bool StaysOpen = false;
	bool NeverRotate = false;
	bool IsBlocking = false;
	engine::Ref<Tipvane::TooltipTrigger> TooltipTrigger; // that displayed it last
	int CurrentId = 0;                                   // of the trigger that was tapped for it; 0 when it is closed

	explicit Tooltip(engine::SceneObject& inObject) : SceneObject(inObject) {}

	void Initialize();
	// There, but not to be seen: its size becomes known.
	void WarmUp();
	void Display(float inFadeDuration);
	void Deactivate();
	void ResetParameterizedFields();
	bool IsActive() const;
};

// A name without the delimiters around it.
std::string TrimDelimiter(const std::string& inText, const std::string& inDelimiter);

} // namespace Tipvane
