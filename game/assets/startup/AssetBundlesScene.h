#pragma once

#include "engine/core/Component.h"

class AssetBundlesDownloader;

// The second scene of every start: finds out which of the backend's titles serves this build, logs the player in, and
// goes on once that is done and the game's bundles are ready.
class AssetBundlesScene final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task SetPlayfabServer();
	void InitFacebook();
	void OnFacebookInitialized();
	void OnDownloadComplete();
	void OnLoginCompleted();
	void TryLoadScene();
	// Until the player has accepted the terms.
	static bool ShowLoginMenu();

	engine::Ref<AssetBundlesDownloader> downloader;

	bool _isDownloadReady = false;
	bool _isLoggedIn = false;
	bool _facebookLogin = false;
};
