#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/AssetLoadRequest.h"
#include "game/presentation/quality/LODDefs.h"

#include <memory>
#include <string>
#include <vector>

namespace Fetchwell::AssetLoading
{

// Loads characters, weapons and abilities one by one from a priority queue, the lowest number first. Pictures and
// sounds come from `AssetBundlesManager`. Assets are requested by list, name and quality:
//
//     AssetManager::GetAssetFromResource<engine::Template>(AssetType::Weapons, "3PV_Weapon_M16", LODDefs::LOD::High,
//                                                          Priority::Weapons, {this, &Holder::HandleWeaponLoaded});
//
// The callback gets the asset, or nullptr if it can't be loaded. This usually takes some frames, but an asset that is
// loaded already is returned immediately. The callback is skipped if its object was destroyed. Throws std::out_of_range
// if no list has the asset.
class AssetManager : public engine::Component
{
public:
	using AssetType = AssetManagerData::AssetType;
	using EngineAssetType = AssetManagerData::EngineAssetType;
	using Priority = AssetManagerData::Priority;
	template <class T>
	using OnLoadingFinished = typename AssetLoadRequest<T>::OnLoadingFinished;

	template <class T>
	static void GetAssetFromResource(AssetType inType, const std::string& inName, LODDefs::LOD inQuality,
	                                 Priority inPriority,
	                                 std::type_identity_t<OnLoadingFinished<T>> inOnLoadingFinished)
	{
		GetAsset<T>(EngineAssetType::Resource, inType, inName, inQuality, inPriority, std::move(inOnLoadingFinished));
	}
	static bool IsResourceAvailable(AssetType inType, const std::string& inName);
	// Returns Low if there is no manager.
	static engine::LoadPriority GetCurrentThreadPriority();

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	template <class T>
	static void GetAssetFromAssetBundle(AssetType inType, const std::string& inName, LODDefs::LOD inQuality,
	                                    Priority inPriority,
	                                    std::type_identity_t<OnLoadingFinished<T>> inOnLoadingFinished)
	{
		GetAsset<T>(EngineAssetType::AssetBundle, inType, inName, inQuality, inPriority,
		            std::move(inOnLoadingFinished));
	}
	static bool IsAssetBundleAvailable(AssetType inType, const std::string& inName);

private:
	using Request = std::shared_ptr<AssetLoadRequestBase>;

	static AssetManager& Existing();

	template <class T>
	static void GetAsset(EngineAssetType inStore, AssetType inType, const std::string& inName, LODDefs::LOD inQuality,
	                     Priority inPriority, OnLoadingFinished<T> inOnLoadingFinished)
	{
		AssetManager& manager = Existing();
		const AssetManagerData::AssetFileHolder& file = manager.GetValue(inStore, inType, inName, inQuality);
		manager.AddLoadRequest<T>({inStore, inType, file.m_AssetFile}, file.m_Dependencies, inPriority,
		                          std::move(inOnLoadingFinished));
	}
	const AssetManagerData::AssetFileHolder& GetValue(EngineAssetType inStore, AssetType inType,
	                                                  const std::string& inName, LODDefs::LOD inQuality) const;

	// Joins a pending request for the same file, uses a loaded one, or creates one.
	template <class T>
	void AddLoadRequest(const AssetFileKey& inKey, const std::vector<AssetManagerData::Dependency>& inDependencies,
	                    Priority inPriority, OnLoadingFinished<T> inOnLoadingFinished)
	{
		if (const Request pending = FindRequest(m_LoadRequests, inKey))
		{
			TypedRequest<T>(pending).AddLoadingFinishedListener(std::move(inOnLoadingFinished));
			return;
		}
		const auto loaded = std::dynamic_pointer_cast<AssetLoadRequest<T>>(FindRequest(m_LoadedRequests, inKey));
		if (loaded != nullptr)
		{
			loaded->CallImmediately(inOnLoadingFinished);
			return;
		}
		const std::vector<Request> dependencies = LoadDependencies(inKey.Store, inDependencies, inPriority);
		const auto request = std::make_shared<AssetLoadRequest<T>>(inKey, inPriority, *this, FinishedCallback());
		request->AddLoadingFinishedListener(std::move(inOnLoadingFinished));
		request->AddDependencies(dependencies);
		AddRequest(request);
	}
	template <class T>
	static AssetLoadRequest<T>& TypedRequest(const Request& inRequest)
	{
		auto* typed = dynamic_cast<AssetLoadRequest<T>*>(inRequest.get());
		if (typed == nullptr)
		{
			ThrowOtherType(inRequest->Key());
		}
		return *typed;
	}
	[[noreturn]] static void ThrowOtherType(const AssetFileKey& inKey);

	static Request FindRequest(const std::vector<Request>& inRequests, const AssetFileKey& inKey);
	std::vector<Request> LoadDependencies(EngineAssetType inStore,
	                                      const std::vector<AssetManagerData::Dependency>& inDependencies,
	                                      Priority inPriority);
	AssetLoadRequestBase::OnLoadingRequestFinished FinishedCallback();
	void AddRequest(const Request& inRequest);
	void InsertByPriority(const Request& inRequest);
	void StartLoading(const Request& inRequest);

	void HandleLoadingRequestFinished(const AssetFileKey& inKey, bool inIsLoaded);
	void RemoveRequest(const AssetFileKey& inKey);
	engine::Task StartLoadingOneFrameDelayed();

	std::shared_ptr<AssetManagerData> m_AssetManagerData;
	std::vector<Request> m_LoadRequests;   // by priority; the first one loads next
	std::vector<Request> m_LoadedRequests; // kept, because other requests depend on them
	std::weak_ptr<AssetLoadRequestBase> m_Loading;
	engine::LoadPriority m_CurrentThreadPriority = engine::LoadPriority::Low;

	static inline engine::Ref<AssetManager> m_THIS;
};

// The component type that scenes use.
class AssetManager_Wrapper final : public AssetManager
{
};

} // namespace Fetchwell::AssetLoading
