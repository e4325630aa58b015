#include "game/assets/bundles/AssetBundlesLoader.h"

#include "engine/core/LoadThrottle.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/assets/bundles/ResourceManager.h"
#include "game/core/scene/TimedObject.h"
#include "game/defs/match/GameMode.h"

namespace
{

constexpr float LOADING_SECONDS = 10.0f;

// Waits for the load throttle, but no longer than LOADING_SECONDS.
class ThrottleWait
{
public:
	bool IsWaiting()
	{
		m_IsDue = m_LoadThrottle.IsDue();
		return !m_IsDue && m_Timer > engine::Time::Now();
	}
	bool IsDue() const { return m_IsDue; }

private:
	engine::LoadThrottle m_LoadThrottle{GameDefs::GameMode::ThreadPriority()};
	TimeManipulation::TimedObjectNotCompensate m_Timer{LOADING_SECONDS};
	bool m_IsDue = false;
};

} // namespace

engine::Task AssetBundlesLoader::LoadResource(std::string inBundleName, const AssetBundles::AssetKind* inKind,
                                              OnLoaded inOnLoaded)
{
	ThrottleWait turn;
	while (turn.IsWaiting())
	{
		co_await engine::NextFrame();
	}
	if (!turn.IsDue())
	{
		engine::Log::Error("Asset loading timed out: " + inBundleName);
	}
	inOnLoaded(turn.IsDue() ? inKind->LoadResource(inBundleName) : nullptr);
}

engine::Task AssetBundlesLoader::LoadAssetBundle(std::string inBundleName, const AssetBundles::AssetKind* inKind,
                                                 OnLoaded inOnLoaded)
{
	const std::string file = engine::Resources::DataFolder() + "/Bundles/" + inBundleName;
	ThrottleWait turn;
	while (turn.IsWaiting())
	{
		co_await engine::NextFrame();
	}
	if (!turn.IsDue())
	{
		engine::Log::Error("Asset loading timed out: " + file);
		inOnLoaded(nullptr);
		co_return;
	}
	const std::shared_ptr<engine::AssetBundle> bundle = engine::AssetBundle::Open(file);
	std::shared_ptr<void> asset;
	if (bundle == nullptr)
	{
		engine::Log::Error("Can't load Asset (WWW error): " + file + "\nthe bundle is missing or damaged");
	}
	else
	{
		asset = inKind->LoadFirst(*bundle);
		if (asset == nullptr)
		{
			engine::Log::Error("Invalid type of asset bundle! " + inBundleName);
		}
	}
	inOnLoaded(std::move(asset));
}
