#include "game/menus/tooltips/TooltipManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "game/core/text/TextBase.h"
#include "game/core/text/TextValues.h"
#include "game/menus/tooltips/TooltipPlacement.h"
#include "game/menus/tooltips/TooltipTrigger.h"

#include <algorithm>

using engine::Log;
using TextLocalization::TextBase;

namespace Tipvane
{

namespace
{

const engine::Registration<TooltipManager> TOOLTIP_MANAGER("TooltipManager");

// Returns the text of a text key, or the value itself if it is no key.
std::string ResolveValue(const std::string& inValue)
{
	return TextBase::KeyExists(inValue) ? TextBase::GetRaw(inValue).value_or("") : inValue;
}

void FillText(const Tooltip::TextField& inField, const TooltipTrigger& inTrigger, engine::LayoutElement* outContainer)
{
	constexpr std::size_t TOO_SHORT = 2;
	engine::Label& label = *inField.Text;
	if (label.Text().size() <= TOO_SHORT)
	{
		return;
	}
	for (const ParameterizedTextField& parameter : inTrigger.parameterizedTextFields)
	{
		if (!parameter.value.empty() && !parameter.placeholder.empty())
		{
			std::string text = label.Text();
			DataParsing::Replace(text, parameter.placeholder, ResolveValue(parameter.value));
			label.SetText(std::move(text));
		}
	}
	if (outContainer == nullptr)
	{
		return;
	}
	const float width = label.PreferredWidth();
	const auto most = static_cast<float>(inTrigger.maxTextWidth);
	if (width > most)
	{
		outContainer->SetPreferredWidth(most);
	}
	else if (width > static_cast<float>(inTrigger.minTextWidth) && width > outContainer->PreferredSize().X)
	{
		outContainer->SetPreferredWidth(width);
	}
}

void SwapParts(const Tooltip& inTooltip, const TooltipTrigger& inTrigger)
{
	for (const DynamicImageField& wish : inTrigger.dynamicImageFields)
	{
		for (const Tooltip::ImageField& field : inTooltip.ImageFields)
		{
			if (field.Name == wish.name)
			{
				field.Image->SetSprite(wish.replacementSprite ? wish.replacementSprite : field.Original);
			}
		}
	}
	for (const DynamicSectionField& wish : inTrigger.dynamicSectionFields)
	{
		for (const Tooltip::SectionField& field : inTooltip.SectionFields)
		{
			if (field.Name == wish.name)
			{
				field.SceneObject->SetActive(wish.isOn);
			}
		}
	}
}

} // namespace

void TooltipManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("guiCamera", &TooltipManager::guiCamera);
	outType.Field("matchRotationTo", &TooltipManager::matchRotationTo);
	outType.Field("tooltipsEnabled", &TooltipManager::tooltipsEnabled);
	outType.Field("fadeDuration", &TooltipManager::fadeDuration);
	outType.Field("overflowProtection", &TooltipManager::overflowProtection);
	outType.Field("positionBounds", &TooltipManager::positionBounds);
	outType.Field("GuiCanvas", &TooltipManager::GuiCanvas);
	outType.Field("SelectedCanvas", &TooltipManager::SelectedCanvas);
}

TooltipManager* TooltipManager::Instance()
{
	if (!instance)
	{
		instance = engine::FindComponent<TooltipManager>();
	}
	if (instance)
	{
		instance->Initialize();
	}
	return instance.Get();
}

void TooltipManager::HideAll()
{
	for (TooltipTrigger* trigger : engine::FindComponents<TooltipTrigger>())
	{
		trigger->ForceHideTooltip();
	}
}

void TooltipManager::HandleCreated()
{
	instance = this;
	Initialize();
}

void TooltipManager::HandleDestroyed()
{
	if (instance == this)
	{
		instance = nullptr;
	}
}

void TooltipManager::HandleUpdate()
{
	if (!tooltipsEnabled && !VisibleTooltips().empty())
	{
		HideAll();
	}
}

void TooltipManager::Initialize()
{
	if (isInitialized)
	{
		return;
	}
	isInitialized = true;
	RootCanvas = SelectedCanvas ? SelectedCanvas.Get() : CanvasHelper::GetRootCanvas(false);
	if (!GuiCanvas)
	{
		GuiCanvas = RootCanvas;
	}
	if (GuiCanvas)
	{
		TooltipContainer = CreateTooltipContainer("Tooltip Container");
		TooltipContainerNoAngle = CreateTooltipContainer("Tooltip Container (No Angle)");
		ResetTooltipRotation();
	}
}

engine::Camera* TooltipManager::GuiCamera() const
{
	return guiCamera ? guiCamera.Get() : engine::Camera::Main();
}

engine::SceneObject& TooltipManager::CreateTooltipContainer(const std::string& inName)
{
	if (engine::SceneObject* existing = engine::FindObject(inName))
	{
		return *existing;
	}
	engine::SceneObject& container = engine::SceneObject::Create(inName);
	container.SetParent(&GuiCanvas->Holder(), engine::KeepPose::Reset);
	container.SetLayer(GuiCanvas->Holder().Layer());
	engine::UiRect& area = engine::UiRect::Get(container);
	area.SetAnchors({0.0f, 0.0f}, {1.0f, 1.0f});
	area.SetOffsetMin({});
	area.SetOffsetMax({});
	return container;
}

void TooltipManager::ResetTooltipRotation()
{
	TooltipContainer->SetRotation(matchRotationTo ? matchRotationTo->Holder().Rotation()
	                                              : GuiCanvas->Holder().Rotation());
}

std::vector<engine::SceneObject*> TooltipManager::VisibleTooltips() const
{
	std::vector<engine::SceneObject*> visible;
	for (const engine::Ref<engine::SceneObject>& container : {TooltipContainer, TooltipContainerNoAngle})
	{
		for (engine::SceneObject* child : container ? container->Children() : std::vector<engine::SceneObject*>())
		{
			if (child->IsActive() && child->GetComponent<TooltipStyle>() != nullptr)
			{
				visible.push_back(child);
			}
		}
	}
	return visible;
}

Tooltip* TooltipManager::FindTooltip(const engine::Template& inStyle)
{
	std::unique_ptr<Tooltip>& tooltip = Tooltips[inStyle.Path()];
	if (tooltip == nullptr || !tooltip->SceneObject)
	{
		engine::SceneObject* bubble = inStyle.Instantiate(TooltipContainer.Get());
		bubble->SetName(inStyle.Name());
		tooltip = std::make_unique<Tooltip>(*bubble);
		tooltip->Initialize();
		tooltip->Deactivate();
	}
	return tooltip.get();
}

void TooltipManager::SetTextAndSize(TooltipTrigger& inTrigger)
{
	const Tooltip* tooltip = inTrigger.Tooltip.Get();
	if (tooltip == nullptr || inTrigger.parameterizedTextFields.empty() || tooltip->TextFields.empty())
	{
		return;
	}
	engine::LayoutElement* container = tooltip->TooltipStyle ? tooltip->TooltipStyle->mainTextContainer.Get() : nullptr;
	if (container == nullptr)
	{
		Log::Warning("No main text container defined on tooltip style \"{}\". Note: This LayoutElement is needed in "
		             "order to resize text appropriately.",
		             tooltip->SceneObject->Name());
	}
	else
	{
		container->SetPreferredWidth(static_cast<float>(inTrigger.minTextWidth));
	}
	for (const Tooltip::TextField& field : tooltip->TextFields)
	{
		FillText(field, inTrigger, container);
	}
}

void TooltipManager::HideOthers(const Tooltip& inShown)
{
	for (const auto& [path, other] : Tooltips)
	{
		if (other.get() == &inShown || !other->IsActive())
		{
			continue;
		}
		if (other->TooltipTrigger)
		{
			other->TooltipTrigger->ForceHideTooltip();
		}
		else
		{
			other->Deactivate(); // never displayed yet
		}
	}
}

engine::Task TooltipManager::Show(engine::Ref<TooltipTrigger> inTrigger)
{
	const engine::Ref<Tooltip> tooltip = inTrigger->Tooltip;
	if (!inTrigger->tooltipStyle || !tooltip)
	{
		Log::Warning("TooltipTrigger \"{}\" has no associated TooltipStyle. Cannot show tooltip.",
		             inTrigger->Holder().Name());
		co_return;
	}
	Instance()->isBeingShow = tooltip;
	Instance()->HideOthers(*tooltip);
	if (tooltip->NeverRotate)
	{
		tooltip->SceneObject->SetParent(Instance()->TooltipContainerNoAngle.Get(), engine::KeepPose::Local);
	}
	SwapParts(*tooltip, *inTrigger);
	if (inTrigger->tipPosition != TipPosition::CanvasTopMiddle &&
	    inTrigger->tipPosition != TipPosition::CanvasBottomMiddle)
	{
		co_await WaitFor::Frames(2);
	}
	TooltipManager* manager = Instance();
	if (manager == nullptr || !tooltip || !tooltip->SceneObject)
	{
		co_return;
	}
	engine::Canvas* canvas = engine::Canvas::Find(inTrigger->Holder());
	manager->GuiCanvas = canvas != nullptr ? canvas : CanvasHelper::GetRootCanvas(true);
	if (!manager->GuiCanvas)
	{
		co_return;
	}
	manager->TooltipContainer->SetParent(&manager->GuiCanvas->Holder(), engine::KeepPose::Local);
	TooltipExtensions::SetPosition(*tooltip, *inTrigger, *manager->GuiCanvas, manager->GuiCamera());
	if (tooltip->BackgroundImage)
	{
		tooltip->BackgroundImage->SetColor(inTrigger->backgroundTint);
	}
	if (tooltip->IsBlocking)
	{
		manager->BlockingTooltip = tooltip;
	}
	tooltip->TooltipTrigger = inTrigger;
	tooltip->Display(manager->fadeDuration);
	manager->isBeingShow = nullptr;
}

engine::Canvas* CanvasHelper::GetRootCanvas(bool inUsesManagersCanvas)
{
	const TooltipManager* manager = inUsesManagersCanvas ? TooltipManager::Instance() : nullptr;
	if (manager != nullptr && manager->SelectedCanvas)
	{
		return manager->SelectedCanvas.Get();
	}
	const std::vector<engine::Canvas*> canvases = engine::FindComponents<engine::Canvas>();
	const auto found = std::find_if(canvases.begin(), canvases.end(),
	                                [](const engine::Canvas* inCanvas) { return inCanvas->IsRoot(); });
	if (found == canvases.end())
	{
		Log::Error(canvases.empty() ? "No canvas found in scene." : "No canvas found at the root level of the scene.");
		return nullptr;
	}
	return *found;
}

engine::Task WaitFor::Frames(int inCount)
{
	for (int i = 0; i < inCount; ++i)
	{
		co_await engine::NextFrame();
	}
}

} // namespace Tipvane
