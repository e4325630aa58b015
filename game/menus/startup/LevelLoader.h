#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/menus/startup/LevelLoaderData.h"

#include <memory>
#include <optional>

// Loads scenes behind a fade to black (screen transition), and raises an event for each step. During a load, only the
// latest further request is queued. Lives as long as the process.
class LevelLoader final : public engine::Component
{
public:
	using Levels = LevelLoaderData::Levels;

	// Asynchronous load of a level. Reads its file in one frame and creates its objects in another.
	struct AsyncOperation
	{
		float Progress = 0.0f;
		bool IsDone = false;
	};

	static constexpr float FADE_OUT_TIMER_PHASE1 = 0.5f;
	static constexpr float FADE_IN_TIMER_PHASE1 = 0.5f;

	static inline engine::Event<Levels> OnLevelLoadingStarted;
	static inline engine::Event<Levels> OnBeforeStartEngineLevelLoad; // the screen is black
	static inline engine::Event<Levels> OnAfterFinishedEngineLevelLoad;
	static inline engine::Event<Levels> OnLevelLoadingFinished;
	static inline engine::Event<Levels, float> OnLevelLoadingProgresChanged; // 0 to 1

	static void CreateLevelLoader();

	// Load the level without a fade.
	static bool LoadLevel(Levels inLevel, bool inIsAdditive = false);
	static std::shared_ptr<const AsyncOperation> LoadLevelAsync(Levels inLevel, bool inIsAdditive = false);
	static void SetProgressBar(Levels inLevel, float inProgress) { OnLevelLoadingProgresChanged(inLevel, inProgress); }

	void HandleCreated() override;

	// --- Not called yet ---
	static bool IsLoadingOrWarping() { return m_IsWarping || m_IsLoading; }
	// Loads the level through the loading scene.
	static void Warp2(Levels inLevel);
	// Loads the level directly. inIsClearingResources unloads unused resources first.
	static void WarpInstant2(Levels inLevel, bool inIsClearingResources);
	static void SetupFPSForLevel(Levels) {}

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
	static inline bool m_IsLoading = false; // `Warp2` is loading its level
	static inline engine::Ref<LevelLoader> m_THIS;
	static inline std::optional<Request> m_NextLevelToLoad;
};
