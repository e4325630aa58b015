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

// What the position of a tooltip beside a 3D object is measured from.
enum class PositionBounds
{
	Collider = 0,
	Renderer = 1
};

// Owns the tooltips of a scene and shows one at a time. Every scene with tooltips needs one.
class TooltipManager final : public engine::Component
{
public:
	static constexpr const char* TextFieldDelimiter = "%";

	bool tooltipsEnabled = true;
	float fadeDuration = 0.2f;
	bool overflowProtection = true;
	PositionBounds positionBounds = PositionBounds::Collider;

	engine::Ref<engine::Canvas> GuiCanvas; // canvas for the tooltips
	engine::Ref<engine::Canvas> SelectedCanvas;
	engine::Ref<engine::Canvas> RootCanvas;
	engine::Ref<engine::SceneObject> TooltipContainer;
	engine::Ref<engine::SceneObject> TooltipContainerNoAngle; // for tooltips that never rotate
	std::map<std::string, std::unique_ptr<Tooltip>> Tooltips; // by path of their template
	engine::Ref<Tooltip> BlockingTooltip;                     // prevents timed tooltips while it is displayed
	engine::Ref<Tooltip> isBeingShow;                         // its `Show` task is running

	// Returns nullptr if the scene has none.
	static TooltipManager* Instance();
	// Call it when anything that a tooltip might cover is about to change.
	static void HideAll();

	void Initialize();
	engine::SceneObject& CreateTooltipContainer(const std::string& inName);
	void ResetTooltipRotation();
	std::vector<engine::SceneObject*> VisibleTooltips() const;
	// Returns the shared tooltip of that style, and creates it if necessary.
	Tooltip* FindTooltip(const engine::Template& inStyle);

	static void SetTextAndSize(TooltipTrigger& inTrigger);
	// Start it on the trigger.
	static engine::Task Show(engine::Ref<TooltipTrigger> inTrigger);
	engine::Camera* GuiCamera() const;

	void HandleCreated() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HideOthers(const Tooltip& inShown);

	engine::Ref<engine::Camera> guiCamera; // the main camera if not set
	engine::Ref<engine::UiRect> matchRotationTo;
	bool isInitialized = false;

	static inline engine::Ref<TooltipManager> instance;
};

class CanvasHelper
{
public:
	// Returns nullptr and logs an error if there is none.
	static engine::Canvas* GetRootCanvas(bool inUsesManagersCanvas);
};

class WaitFor
{
public:
	static engine::Task Frames(int inCount);
};

} // namespace Tipvane
