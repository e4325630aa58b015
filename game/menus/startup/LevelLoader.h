#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/menus/startup/LevelLoaderData.h"

#include <memory>
#include <optional>
#include <vector>

// Takes the player from scene to scene behind a black picture, step by step for those who listen. One level can wait
// while another is loaded; the latest request counts. The component lives as long as the process.
class LevelLoader final : public engine::Component
{
public:
	using Levels = LevelLoaderData::Levels;

	// A level on its way: its file is read in one frame, and what it says is made in another.
	struct AsyncOperation
	{
		float Progress = 0.0f;
		bool IsDone = false;
	};

	static constexpr float FADE_OUT_TIMER_PHASE1 = 0.5f;
	static constexpr float FADE_IN_TIMER_PHASE1 = 0.5f;

	static inline engine::Event<Levels> OnLevelLoadingStarted;
	static inline engine::Event<Levels> OnBeforeStartEngineLevelLoad; // all is black
	static inline engine::Event<Levels> OnAfterFinishedEngineLevelLoad;
	static inline engine::Event<Levels> OnLevelLoadingFinished;
	static inline engine::Event<Levels, float> OnLevelLoadingProgresChanged; // 0 to 1

	static bool IsLoadingOrWarping() { return m_IsWarping || m_IsLoading; }
	// By way of the loading scene.
	static void Warp2(Levels inLevel);
	// Straight there, with the old scene's resources let go of before if they are in the way.
	static void WarpInstant2(Levels inLevel, bool inIsClearingResources);
	static void CreateLevelLoader();

	// Without any picture.
	static bool LoadLevel(Levels inLevel, bool inIsAdditive = false);
	static std::shared_ptr<const AsyncOperation> LoadLevelAsync(Levels inLevel, bool inIsAdditive = false);
	static void SetProgressBar(Levels inLevel, float inProgress) { OnLevelLoadingProgresChanged(inLevel, inProgress); }
	static void SetupFPSForLevel(Levels) {}

	void HandleCreated() override;

private:
	struct Request
	{
		Levels Level = Levels::Empty;
		bool IsInstant = false;
		bool IsClearingResources = false;
	};

	static engine::Task LoadInSteps(Levels inLevel, bool inIsAdditive, std::shared_ptr<AsyncOperation> outOperation);
	static void Start(Request inRequest);
	engine::Task Warp(Request inRequest);
	engine::Task LoadFaded(Levels inLevel);
	engine::Task LoadInstantly(Levels inLevel, bool inIsClearingResources);

	static inline bool m_IsWarping = false;
	static inline bool m_IsLoading = false; // the faded way is loading its level
	static inline engine::Ref<LevelLoader> m_THIS;
	static inline std::optional<Request> m_NextLevelToLoad;
};

// Loads a scene's companions. A match server needs none.
class SceneLoaderManager final : public engine::Component
{
public:
	void HandleCreated() override;
	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<LevelLoaderData::Levels> m_LevelsToLoad;
};
