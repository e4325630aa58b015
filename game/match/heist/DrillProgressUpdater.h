#pragma once

#include "engine/core/Component.h"

#include <memory>

namespace engine
{
class Image;
class Label;
class Renderer;
class Texture;
} // namespace engine

class Drill;

// Small display on a drill: its progress, and whether it is working.
class DrillProgressUpdater final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void HandleDrillStateChanged(Drill& inDrill);
	engine::Task Follow(int inTaskId);
	engine::Task ShowStandstill(int inTaskId);
	void Show(float inProgress);
	void ShowWorking(bool inIsWorking);

	engine::Ref<engine::Label> m_Text;
	engine::Ref<engine::Image> m_ProgressBar;
	engine::Ref<engine::Renderer> m_Renderer;
	std::shared_ptr<engine::Texture> m_Drilling;
	std::shared_ptr<engine::Texture> m_Jammed;

	engine::Ref<Drill> m_Drill;
	int m_TaskID = 0;
};
