#pragma once

#include "engine/core/Task.h"
#include "engine/core/Template.h"
#include "game/menus/tooltips/Tooltip.h"

#include <map>
#include <memory>

namespace engine
{
class Camera;
class Canvas;
} // namespace engine

namespace Tipvane
{

class TooltipTrigger;

// What the place of a bubble beside a thing in the world is measured from.
enum class PositionBounds
{
	Collider = 0,
	Renderer = 1
};

// Every scene with bubbles has one: it keeps them, and shows one at a time.
class TooltipManager final : public engine::Component
{
public:
	static constexpr const char* TextFieldDelimiter = "%";

	bool tooltipsEnabled = true;
	float fadeDuration = 0.2f;
	bool overflowProtection = true;
	PositionBounds positionBounds = PositionBounds::Collider;

	engine::Ref<engine::Canvas> GuiCanvas; // on which bubbles are placed
	engine::Ref<engine::Canvas> SelectedCanvas;
	engine::Ref<engine::Canvas> RootCanvas;
	engine::Ref<engine::SceneObject> TooltipContainer;
	engine::Ref<engine::SceneObject> TooltipContainerNoAngle; // for those that never turn
	std::map<std::string, std::unique_ptr<Tooltip>> Tooltips; // by their template's path
	engine::Ref<Tooltip> BlockingTooltip;                     // while it is displayed, timed ones are refused
	engine::Ref<Tooltip> isBeingShow;                         // its task is running

	// None in scenes without one.
	static TooltipManager* Instance();
	// Everything that a bubble might cover is about to change.
	static void HideAll();

	void Initialize();
	engine::SceneObject& CreateTooltipContainer(const std::string& inName);
	void ResetTooltipRotation();
	std::vector<engine::SceneObject*> VisibleTooltips() const;
	// The one bubble of that style.
	Tooltip* FindTooltip(const engine::Template& inStyle);

	static void SetTextAndSize(TooltipTrigger& inTrigger);
	// The trigger runs it.
	static engine::Task Show(engine::Ref<TooltipTrigger> inTrigger);
	engine::Camera* GuiCamera() const;

	void HandleCreated() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HideOthers(const Tooltip& inShown);

	engine::Ref<engine::Camera> guiCamera; // the main one unless it is set
	engine::Ref<engine::UiRect> matchRotationTo;
	bool isInitialized = false;

	static inline engine::Ref<TooltipManager> instance;
};

class CanvasHelper
{
public:
	// None, and a logged error, when there is none.
	static engine::Canvas* GetRootCanvas(bool inUsesManagersCanvas);
};

class WaitFor
{
public:
	static engine::Task Frames(int inCount);
};

} // namespace Tipvane
