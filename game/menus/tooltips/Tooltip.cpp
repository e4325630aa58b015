#include "game/menus/tooltips/Tooltip.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/menus/tooltips/TooltipManager.h"

namespace Tipvane
{

namespace
{

const engine::Registration<TooltipStyle> TOOLTIP_STYLE("TooltipStyle");
const engine::Registration<DynamicImage> DYNAMIC_IMAGE("DynamicImage");
const engine::Registration<DynamicSection> DYNAMIC_SECTION("DynamicSection");

} // namespace

void TooltipStyle::Describe(engine::TypeDescription& outType)
{
	outType.Field("topLeftCorner", &TooltipStyle::topLeftCorner);
	outType.Field("topRightCorner", &TooltipStyle::topRightCorner);
	outType.Field("bottomLeftCorner", &TooltipStyle::bottomLeftCorner);
	outType.Field("bottomRightCorner", &TooltipStyle::bottomRightCorner);
	outType.Field("topMiddle", &TooltipStyle::topMiddle);
	outType.Field("bottomMiddle", &TooltipStyle::bottomMiddle);
	outType.Field("leftMiddle", &TooltipStyle::leftMiddle);
	outType.Field("rightMiddle", &TooltipStyle::rightMiddle);
	outType.Field("tipOffset", &TooltipStyle::tipOffset);
	outType.Field("mainTextContainer", &TooltipStyle::mainTextContainer);
}

engine::Image* DynamicImage::PlaceholderImage() const
{
	return GetComponent<engine::Image>();
}

void DynamicImage::Describe(engine::TypeDescription& outType)
{
	outType.Field("placeholderName", &DynamicImage::placeholderName);
}

void DynamicSection::Describe(engine::TypeDescription& outType)
{
	outType.Field("placeholderName", &DynamicSection::placeholderName);
}

std::string TrimDelimiter(const std::string& inText, const std::string& inDelimiter)
{
	const std::size_t first = inText.find_first_not_of(inDelimiter);
	const std::size_t last = inText.find_last_not_of(inDelimiter);
	return first == std::string::npos ? std::string() : inText.substr(first, last - first + 1);
}

void Tooltip::Initialize()
{
	if (Delimiter.empty())
	{
		Delimiter = TooltipManager::TextFieldDelimiter;
	}
	RectTransform = engine::UiRect::Get(*SceneObject);
	TooltipStyle = SceneObject->GetComponent<Tipvane::TooltipStyle>();
	BackgroundImage = SceneObject->GetComponent<engine::Image>();
	for (engine::Graphic* graphic : SceneObject->GetComponentsInChildren<engine::Graphic>(true))
	{
		Graphics.emplace_back(graphic);
	}
	for (engine::Label* label : SceneObject->GetComponentsInChildren<engine::Label>(true))
	{
		if (label->Text().find(Delimiter) != std::string::npos)
		{
			TextFields.push_back({label, label->Text()});
		}
	}
	for (const DynamicImage* marked : SceneObject->GetComponentsInChildren<DynamicImage>(true))
	{
		if (engine::Image* image = marked->PlaceholderImage())
		{
			ImageFields.push_back({image, TrimDelimiter(marked->placeholderName, Delimiter), image->Sprite()});
		}
	}
	for (const DynamicSection* marked : SceneObject->GetComponentsInChildren<DynamicSection>(true))
	{
		SectionFields.push_back({marked->Holder(), TrimDelimiter(marked->placeholderName, Delimiter)});
	}
}

bool Tooltip::IsActive() const
{
	return SceneObject && SceneObject->IsActive();
}

void Tooltip::WarmUp()
{
	if (!SceneObject)
	{
		return;
	}
	SceneObject->SetActive(true);
	for (const engine::Ref<engine::Graphic>& graphic : Graphics)
	{
		graphic->FadeAlpha(0.0f, 0.0);
	}
}

void Tooltip::Display(float inFadeDuration)
{
	for (const engine::Ref<engine::Graphic>& graphic : Graphics)
	{
		if (graphic)
		{
			graphic->FadeAlpha(1.0f, static_cast<double>(inFadeDuration));
		}
	}
}

void Tooltip::ResetParameterizedFields()
{
	if (TooltipManager::Instance() == nullptr || !SceneObject)
	{
		return;
	}
	for (const TextField& field : TextFields)
	{
		field.Text->SetText(field.Original);
	}
	for (const ImageField& field : ImageFields)
	{
		field.Image->SetSprite(field.Original);
	}
}

void Tooltip::Deactivate()
{
	TooltipManager* manager = TooltipManager::Instance();
	if (manager == nullptr || !SceneObject)
	{
		return;
	}
	ResetParameterizedFields();
	if (manager->BlockingTooltip == this)
	{
		manager->BlockingTooltip = nullptr;
	}
	CurrentId = 0;
	SceneObject->SetActive(false);
	SceneObject->SetParent(manager->TooltipContainer.Get(), engine::KeepPose::Local);
}

} // namespace Tipvane
