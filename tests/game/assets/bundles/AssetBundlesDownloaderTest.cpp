/*
 * Runs the bundle download screen through a failed and a completed download, and checks the cache
 * when a new file can't be stored. The first test puts a list and its files in the data folder,
 * then builds the screen from a template and drives it by a button click and by closing a notice.
 * The second loads from a local HTTP server and counts its requests to tell a download from a
 * cache hit. Both have to run frames for the loading to advance.
 */
#include "game/assets/bundles/AssetBundlesDownloader.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "game/assets/bundles/BundleFile.h"
#include "game/assets/startup/UiABTutorialScreens.h"
#include "tests/support/FakeHttpServer.h"
#include "tests/support/Frames.h"
#include "tests/support/FullDisk.h"
#include "tests/support/OwnData.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

using engine::UiManager;

// Without a web address, bundles are read from the data folder.
TEST(AssetBundlesDownloaderTest, DownloadsNewBundlesAndRetriesMissingOnes)
{
	AssetBundlesList list;
	for (const char* name : {"walls.asset", "doors.asset", "lamps.asset", "bells.asset"})
	{
		list.m_AssetBundleHolders.push_back({name, 1.0f, 3});
	}
	const auto put = [](const std::string& inName) { ReplaceData("Bundles/" + inName, "content"); };
	ReplaceData("AssetBundlesList.txt", "This build brings a list.");
	ReplaceData("Bundles/AssetBundlesList.txt", list.ToJson());
	// The tutorial pictures are all provided, which leaves bells.asset as the only missing file.
	// Three of four equally large bundles then give 75 %.
	for (const auto& picture : AssetBundlesDownloader::GetTutorialDownloadQueue())
	{
		put(picture.m_Name);
	}
	put("walls.asset");
	put("doors.asset");
	put("lamps.asset");

	ReplaceData("templates/Preparing.xml", R"(<Object name="Preparing"><Canvas/>
		<AssetBundlesDownloader m_SizeText="Size" m_PreparingTextSO="Text" m_UiABTutorialScreens="Lesson">
			<m_SOToActivate><Item>Lesson</Item></m_SOToActivate>
		</AssetBundlesDownloader>
		<Button><Clicked><Call Target="." Operation="StartDownloadAndCache"/></Clicked></Button>
		<Object name="Size"><Label/></Object><Object name="Text" active="false"/>
		<Object name="Lesson" template="Startup/Lesson" active="false"/>
	</Object>)");
	const engine::SceneObject& screen = *engine::Template::Load("Preparing").Instantiate();
	auto& downloader = *screen.GetComponent<AssetBundlesDownloader>();
	int ready = 0;
	// The callback already runs once during setup, so a finished download shows as 2.
	downloader.SetupStart([&] { ++ready; });
	EXPECT_EQ(ready, 1);

	const auto text = [&] { return screen.Find("Size")->GetComponent<engine::Label>()->Text(); };
	screen.GetComponent<engine::Button>()->Click();
	RunSeconds(4.0);
	EXPECT_EQ(ready, 1) << "one bundle is missing";
	EXPECT_EQ(text(), "75 %");
	EXPECT_TRUE(screen.Find("Text")->IsActive());
	EXPECT_TRUE(UiManager::IsVisible("Tutorial_Step_1")) << "the tutorial is shown during the download";
	screen.Find("Lesson")->GetComponent<UiABTutorialScreens>()->TutorialTap();
	EXPECT_FALSE(UiManager::IsVisible("Tutorial_Step_1"));
	EXPECT_TRUE(UiManager::IsVisible("Tutorial_Step_1_2"));
	auto* notice = engine::FindComponent<engine::UiNotice>();
	ASSERT_NE(notice, nullptr);

	// Closing the notice retries the missing bundle only.
	put("bells.asset");
	// The file must be in place before this call, since hiding the notice starts the retry.
	notice->Hide();
	RunSeconds(4.0);
	EXPECT_EQ(ready, 2);
	EXPECT_EQ(text(), "100 %");
	EXPECT_TRUE(AssetBundlesDownloader::GetDownloadQueue().empty());
}

TEST(BundleCacheTest, OutdatedFileIsNotUsedWhenTheNewOneCannotBeStored)
{
	std::atomic<std::size_t> length = 100;
	const FakeHttpServer server([&length](const FakeHttpServer::Request&) {
		return FakeHttpServer::Reply{200, std::string(length, 'x')};
	});
	auto& reader = engine::SceneObject::Create("Reader").AddComponent<engine::Button>();
	const auto fetch = [&](int inVersion) {
		// Stays 0 if the load fails or doesn't finish in time.
		std::size_t size = 0;
		// The coroutine reads its captures through the lambda object, so the lambda needs a name
		// and must outlive the task.
		const auto load = [&]() -> engine::Task {
			const BundleFile file = co_await BundleCache::LoadFromCacheOrDownload(server.Address(), inVersion, 5.0);
			size = file.Content.size();
		};
		const engine::TaskHandle loading = reader.StartTask(load());
		// Sleeps in real time because the server answers outside the frames; 300 rounds of 5 ms
		// give up after about 1.5 seconds.
		for (int i = 0; i < 300 && loading.IsRunning(); ++i)
		{
			std::this_thread::sleep_for(std::chrono::milliseconds(5));
			RunFrame();
		}
		return size;
	};
	EXPECT_EQ(fetch(1), 100u);
	length = 5'000;
	{
		// The new 5000 bytes don't fit, yet the caller must get them and not the 100 bytes cached
		// as version 1.
		const FullDisk disk(2'000);
		EXPECT_EQ(fetch(2), 5'000u);
	}
	// Version 2 wasn't stored, so this is the third request, and now there is room to keep the
	// file.
	EXPECT_EQ(fetch(2), 5'000u);
	EXPECT_EQ(server.Requests().size(), 3u);
	fetch(2);
	EXPECT_EQ(server.Requests().size(), 3u) << "now the file is in the cache";
}
