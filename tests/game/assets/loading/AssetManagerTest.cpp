#include "game/assets/loading/AssetManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/AssetBundle.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "game/presentation/quality/LODManagerComponent.h"
#include "unused/assets/loading/AssetLoader.h"
#include "unused/assets/loading/WeaponParts.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <stdexcept>

using engine::SceneObject;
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

constexpr const char* LISTS = R"(
<Lists>
	<m_AllAssetBundlesList>
		<Item m_AssetType="Characters"><m_AssetHolderList>
			<Item m_AssetName="Statue"><m_AssetFiles><Item m_AssetFile="Statue"><m_Dependencies><Item m_AssetType="Weapons" m_AssetName="Paint"/></m_Dependencies></Item></m_AssetFiles></Item>
			<Item m_AssetName="Bust"><m_AssetFiles><Item m_AssetFile="Bust"><m_Dependencies><Item m_AssetType="Weapons" m_AssetName="Paint"/></m_Dependencies></Item></m_AssetFiles></Item>
			<Item m_AssetName="Orphan"><m_AssetFiles><Item m_AssetFile="Statue"><m_Dependencies><Item m_AssetType="Weapons" m_AssetName="Lost"/></m_Dependencies></Item></m_AssetFiles></Item>
		</m_AssetHolderList></Item>
	</m_AllAssetBundlesList>
	<m_AllResourcesList>
		<Item m_AssetType="Characters"><m_AssetHolderList>
			<Item m_AssetName="Guard"><m_AssetFiles><Item m_AssetFile="GuardLow"/><Item/><Item m_AssetFile="GuardHigh"/></m_AssetFiles></Item>
			<Item m_AssetName="Ghost"><m_AssetFiles><Item m_AssetFile="Ghost"/></m_AssetFiles></Item>
		</m_AssetHolderList></Item>
		<Item m_AssetType="Weapons" m_TakesFolder="true"/>
	</m_AllResourcesList>
</Lists>)";

class AssetManagerTest : public ::testing::Test
{
protected:
	AssetManagerTest()
	{
		engine::Storage::Write("Lists.assets", LISTS);
		for (const char* name :
		     {"Characters/GuardLow", "Characters/GuardHigh", "Weapons/Bow", "Weapons/Axe", "Weapons/Net"})
		{
			engine::Storage::Write("templates/" + std::string(name) + ".xml",
			                       "<Object name=\"" + std::string(name) + "\"/>");
		}
		MakeTemplate("Manager",
		             "<Object name=\"Manager\"><AssetManager_Wrapper m_AssetManagerData=\"Lists\"/></Object>")
		    .Instantiate();
		RunFrame();
	}

	// Returns a callback that records the delivered asset and the frame.
	AssetManager::OnLoadingFinished<Template> Note(const std::string& inWho)
	{
		return [this, inWho](std::shared_ptr<Template> inAsset) {
			m_Arrivals.push_back(inWho + ": " + (inAsset != nullptr ? inAsset->Name() : "none"));
			m_Frames.push_back(engine::Time::FrameCount());
		};
	}
	void Ask(AssetType inType, const char* inName, Priority inPriority, const char* inWho, LOD inQuality = LOD::High)
	{
		AssetManager::GetAssetFromResource<Template>(inType, inName, inQuality, inPriority, Note(inWho));
	}

	LogLines m_Log;
	std::vector<std::string> m_Arrivals;
	std::vector<std::int64_t> m_Frames;
};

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

namespace
{

// As tools/make-bundle writes it.
void WriteBundle(const std::string& inFile, const std::vector<std::pair<std::string, std::string>>& inFiles)
{
	std::string content = "HeistBundle 1\n";
	for (const auto& [path, text] : inFiles)
	{
		content += std::to_string(text.size()) + " " + path + "\n" + text;
	}
	engine::Storage::Write(inFile, content);
}

} // namespace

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

TEST_F(AssetManagerTest, LoaderFillsItsObjectOnlyAtTheQualitiesInItsName)
{
	WriteBundle("Bundles/Characters/Statue.engine3d", {{"templates/Statue.xml", "<Object name=\"Marble\"/>"}});
	WriteBundle("Bundles/Weapons/Paint.engine3d", {{"Paint.txt", "white"}});
	auto& quality = SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>();
	RunFrame();
	quality.SetCurrentModelLOD(LOD::High);
	const Template place = MakeTemplate("Place", R"(
<Object name="Place###[G:MH]"><AssetLoader_SceneObject m_AssetType="Characters" m_AssetName="Statue"/></Object>)");
	SceneObject& object = *place.Instantiate();
	auto& loader = *object.GetComponent<Fetchwell::AssetLoading::AssetLoader_SceneObject>();
	const auto statue = [] {
		RunSeconds(1.0);
		return engine::FindObject("Marble");
	};
	ASSERT_NE(statue(), nullptr);
	EXPECT_EQ(statue()->Parent(), &object);
	loader.SetEnabled(false);
	EXPECT_FALSE(object.Children().at(0)->IsActive());
	loader.SetEnabled(true);
	quality.SetCurrentModelLOD(LOD::Low);
	EXPECT_EQ(statue(), nullptr) << "nothing is loaded at this quality";
	quality.SetCurrentModelLOD(LOD::Medium);
	EXPECT_NE(statue(), nullptr);
	object.Destroy();
	EXPECT_EQ(statue(), nullptr);
	EXPECT_THAT(m_Log.Complaints(), IsEmpty());
}

TEST_F(AssetManagerTest, ClipThatLoadsLateStartsIfItsSourceIsEnabled)
{
	// A silent clip of 64 samples.
	const std::string sound =
	    std::string("RIFF\x64\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\xE8\3\0\0\xE8\3\0\0\1\0\x08\0data\x40\0\0\0", 44) +
	    std::string(64, '\x80');
	WriteBundle("Bundles/Characters/Statue.engine3d", {{"Statue.wav", sound}});
	WriteBundle("Bundles/Weapons/Paint.engine3d", {{"Paint.txt", "white"}});
	auto& quality = SceneObject::Create("Quality").AddComponent<LodManager_Wrapper>();
	RunFrame();
	SceneObject& object = *MakeTemplate("Speaker", R"(
<Object name="Speaker"><AudioSource Loop="true"/><AssetLoader_AudioClip m_AssetType="Characters" m_AssetName="Statue"/></Object>)")
	                           .Instantiate();
	auto& source = *object.GetComponent<engine::AudioSource>();
	EXPECT_FALSE(source.IsEnabled()) << "the clip isn't loaded yet";
	source.SetEnabled(true);
	RunSeconds(1.0);
	ASSERT_NE(source.Clip(), nullptr);
	EXPECT_EQ(source.Clip()->SampleCount(), 64);
	EXPECT_TRUE(source.IsPlaying());
	quality.SetCurrentEffectLOD(LOD::Low);
	EXPECT_EQ(source.Clip(), nullptr);
	RunSeconds(1.0);
	EXPECT_NE(source.Clip(), nullptr) << "the clip is loaded again";
}

TEST(WeaponPartsTest, PathHoldersAreComparedByValue)
{
	using Holder = Weapons::WeaponParts::WeaponPartHolder;
	using Comparer = Holder::PathsHolderComparer;
	const Holder::PathsHolder barrel{"Body/Barrel", "Barrel"};
	const Holder::PathsHolder same = barrel;
	const Holder::PathsHolder other{"Body/Barrel", "Rail"};
	EXPECT_TRUE(Comparer::Equals(&barrel, &same) && Comparer::Equals(nullptr, nullptr));
	EXPECT_FALSE(Comparer::Equals(&barrel, &other) || Comparer::Equals(&barrel, nullptr));
	EXPECT_EQ(Comparer::GetHashCode(&barrel), Comparer::GetHashCode(&same));
	EXPECT_EQ(Comparer::GetHashCode(nullptr), 0u);
}
