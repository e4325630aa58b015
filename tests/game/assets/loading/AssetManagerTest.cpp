#include "game/assets/loading/AssetManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/AssetBundle.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"

#include "tests/game/assets/loading/AssetManagerTest.h"
#include "tests/support/Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <stdexcept>

using engine::Template;
using Fetchwell::AssetLoading::AssetManager;
using LODDefs::LOD;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace
{

using AssetType = AssetManager::AssetType;
using Priority = AssetManager::Priority;

} // namespace

TEST_F(AssetManagerTest, UsesTheNextLowerQualityAndRespondsAsynchronously)
{
	Ask(AssetType::Characters, "Guard", Priority::Weapons, "ultra", LOD::Ultra);
	Ask(AssetType::Characters, "Guard", Priority::Weapons, "medium", LOD::Medium);
	EXPECT_THAT(m_Arrivals, IsEmpty());
	RunSeconds(1.0);
	EXPECT_THAT(m_Arrivals, ElementsAre("ultra: Characters/GuardHigh", "medium: Characters/GuardLow"));
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(AssetManagerTest, ServesHigherPrioritiesFirstAndSharesLoads)
{
	Ask(AssetType::Weapons, "Bow", Priority::Low, "first");
	Ask(AssetType::Weapons, "Axe", Priority::Low, "second");
	Ask(AssetType::Weapons, "Net", Priority::Urgent, "urgent");
	Ask(AssetType::Weapons, "Axe", Priority::Low, "third");
	RunSeconds(1.0);
	// The one that is being loaded is not interrupted.
	EXPECT_THAT(m_Arrivals,
	            ElementsAre("first: Weapons/Bow", "urgent: Weapons/Net", "second: Weapons/Axe", "third: Weapons/Axe"));
	EXPECT_EQ(m_Frames[3], m_Frames[2] + 1);
}

TEST_F(AssetManagerTest, ContinuesAfterMissingFilesAndFailingOrDestroyedClients)
{
	Ask(AssetType::Characters, "Ghost", Priority::Low, "lost");
	AssetManager::GetAssetFromResource<Template>(AssetType::Weapons, "Bow", LOD::High, Priority::Low,
	                                             [](std::shared_ptr<Template>) { throw std::runtime_error("ouch"); });
	struct Client : engine::Trackable
	{
		void Take(std::shared_ptr<Template>) { ADD_FAILURE() << "the client was destroyed"; }
	};
	auto client = std::make_unique<Client>();
	AssetManager::GetAssetFromResource<Template>(AssetType::Weapons, "Bow", LOD::High, Priority::Low,
	                                             {client.get(), &Client::Take});
	client.reset();
	Ask(AssetType::Weapons, "Axe", Priority::Low, "last");
	RunSeconds(1.0);
	EXPECT_THAT(m_Arrivals, ElementsAre("lost: none", "last: Weapons/Axe"));
	EXPECT_THAT(m_Log.Complaints(),
	            ElementsAre(HasSubstr("Loading Asset Failed (Asset is null): Characters/Ghost | Template"),
	                        HasSubstr("Error while calling OnFinishedDelegate [Weapons/Bow][Weapons/Bow][Manager "
	                                  "(AssetManager_Wrapper)][Resource]:\nouch")));
}

TEST_F(AssetManagerTest, UnknownAssetsAreRefused)
{
	const auto messageOf = [](const std::function<void()>& inCall) -> std::string {
		try
		{
			inCall();
		}
		catch (const std::exception& error)
		{
			return error.what();
		}
		return "";
	};
	EXPECT_EQ(messageOf([&] { Ask(AssetType::Weapons, "Spoon", Priority::Low, ""); }),
	          "Cant find AssetHolder for Asset Name: Spoon[Weapons]");
	EXPECT_EQ(messageOf([&] { Ask(AssetType::Abilities, "Bow", Priority::Low, ""); }),
	          "Cant find ResourceList for Asset Type: Abilities");
	EXPECT_NE(messageOf([&] { Ask(AssetType::Weapons, "Bow", Priority::Low, "", LOD::Always); }), "");
	EXPECT_TRUE(AssetManager::IsResourceAvailable(AssetType::Weapons, "Net"));
	EXPECT_FALSE(AssetManager::IsResourceAvailable(AssetType::Weapons, "net"));

	engine::FindObject("Manager")->Destroy();
	RunFrame();
	EXPECT_EQ(messageOf([&] { Ask(AssetType::Weapons, "Bow", Priority::Low, ""); }),
	          "AssetManager singleton is not created yet!");
}

TEST_F(AssetManagerTest, LoadsFromABundleAfterItsDependencies)
{
	WriteBundle("Bundles/Characters/Statue.engine3d", {{"templates/Statue.xml", "<Object name=\"Marble\"/>"}});
	WriteBundle("Bundles/Weapons/Paint.engine3d", {{"Paint.txt", "white"}});
	AssetManager::GetAssetFromAssetBundle<Template>(AssetType::Characters, "Statue", LOD::High, Priority::Low,
	                                                Note("statue"));
	RunSeconds(1.0);
	EXPECT_THAT(m_Arrivals, ElementsAre("statue: Marble"));
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());

	AssetManager::GetAssetFromAssetBundle<Template>(AssetType::Characters, "Orphan", LOD::High, Priority::Low,
	                                                Note("orphan"));
	RunSeconds(1.0);
	EXPECT_THAT(m_Arrivals, ElementsAre("statue: Marble", "orphan: none"));
	EXPECT_THAT(m_Log.Complaints().back(), HasSubstr("Invalid number of dependencies: 0 vs 1"));
}

TEST_F(AssetManagerTest, UrgentAssetRaisesThePriorityOfItsDependencies)
{
	WriteBundle("Bundles/Characters/Statue.engine3d", {{"templates/Statue.xml", "<Object name=\"Marble\"/>"}});
	WriteBundle("Bundles/Characters/Bust.engine3d", {{"templates/Bust.xml", "<Object name=\"Bronze\"/>"}});
	WriteBundle("Bundles/Weapons/Paint.engine3d", {{"Paint.txt", "white"}});
	Ask(AssetType::Weapons, "Bow", Priority::Low, "first");
	const auto askBundle = [&](const char* inName, Priority inPriority) {
		AssetManager::GetAssetFromAssetBundle<Template>(AssetType::Characters, inName, LOD::High, inPriority,
		                                                Note(inName));
	};
	askBundle("Statue", Priority::Low);
	askBundle("Bust", Priority::Urgent);
	RunSeconds(1.0);
	EXPECT_THAT(m_Arrivals, ElementsAre("first: Weapons/Bow", "Bust: Bronze", "Statue: Marble"));
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(AssetManagerTest, BundleIsUnpackedAgainOnlyIfItsFileIsNewer)
{
	const std::string file = engine::Storage::Folder() + "/Light.bundle";
	WriteBundle("Light.bundle", {{"Paint.txt", "white"}});
	const auto first = engine::AssetBundle::Open(file);
	EXPECT_EQ(engine::AssetBundle::Open(file), first);
	const auto written = std::filesystem::last_write_time(file);
	WriteBundle("Light.bundle", {{"Paint.txt", "black"}});
	std::filesystem::last_write_time(file, written + std::chrono::seconds(1));
	EXPECT_NE(engine::AssetBundle::Open(file), first);
}

TEST_F(AssetManagerTest, DamagedBundlesReturnNullAndLogOnce)
{
	const std::pair<const char*, std::string> cases[] = {
	    {"no bundle", "hello"},
	    {"cut off", "HeistBundle 1\n400 a.txt\nshort"},
	    {"leads out", "HeistBundle 1\n1 ../a.txt\nx"},
	    {"nonsense after a file", "HeistBundle 1\n1 a.txt\nxyz"},
	};
	for (const auto& [name, content] : cases)
	{
		engine::Storage::Write("Broken.bundle", content);
		m_Log.Clear();
		EXPECT_EQ(engine::AssetBundle::Open(engine::Storage::Folder() + "/Broken.bundle"), nullptr) << name;
		EXPECT_EQ(m_Log.Complaints().size(), 1u) << name;
	}
}
