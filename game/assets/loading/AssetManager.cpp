#include "game/assets/loading/AssetManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <stdexcept>

namespace Fetchwell::AssetLoading
{

namespace
{

const engine::Registration<AssetManager_Wrapper> ASSET_MANAGER_REGISTRATION("AssetManager_Wrapper");

std::string NameOfType(AssetManagerData::AssetType inType)
{
	return std::string(engine::EnumName(inType));
}

// Returns the index of the wanted quality. If it has no file, returns that of the nearest lower one with a file, or 0.
std::size_t GetAssetFileIndexByQuality(const AssetManagerData::AssetHolder& inHolder, LODDefs::LOD inQuality)
{
	const int wanted = static_cast<int>(inQuality) - 1;
	if (wanted < 0 || wanted >= static_cast<int>(inHolder.m_AssetFiles.size()))
	{
		throw std::out_of_range(inHolder.m_AssetName + " has no quality level " + std::to_string(wanted + 1));
	}
	int index = wanted;
	while (index > 0 && inHolder.m_AssetFiles[index].m_AssetFile.empty())
	{
		--index;
	}
	return index;
}

} // namespace

void AssetManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_AssetManagerData", &AssetManager::m_AssetManagerData);
}

void AssetManager::HandleCreated()
{
	m_THIS = this;
}

void AssetManager::HandleStarted()
{
	m_CurrentThreadPriority = engine::LoadPriority::Low;
}

void AssetManager::HandleDestroyed()
{
	m_THIS = nullptr;
}

AssetManager& AssetManager::Existing()
{
	if (!m_THIS)
	{
		throw std::logic_error("AssetManager singleton is not created yet!");
	}
	return *m_THIS;
}

engine::LoadPriority AssetManager::GetCurrentThreadPriority()
{
	return m_THIS ? m_THIS->m_CurrentThreadPriority : engine::LoadPriority::Low;
}

bool AssetManager::IsResourceAvailable(AssetType inType, const std::string& inName)
{
	const AssetManagerData::AssetHolderList* list =
	    Existing().m_AssetManagerData->FindList(EngineAssetType::Resource, inType);
	return list != nullptr && list->Find(inName) != nullptr;
}

bool AssetManager::IsAssetBundleAvailable(AssetType inType, const std::string& inName)
{
	const AssetManagerData::AssetHolderList* list =
	    Existing().m_AssetManagerData->FindList(EngineAssetType::AssetBundle, inType);
	return list != nullptr && list->Find(inName) != nullptr;
}

const AssetManagerData::AssetFileHolder& AssetManager::GetValue(EngineAssetType inStore, AssetType inType,
                                                                const std::string& inName, LODDefs::LOD inQuality) const
{
	const AssetManagerData::AssetHolderList* list = m_AssetManagerData->FindList(inStore, inType);
	if (list == nullptr)
	{
		const char* kind = inStore == EngineAssetType::Resource ? "ResourceList" : "AssetBundleList";
		throw std::out_of_range(std::string("Cant find ") + kind + " for Asset Type: " + NameOfType(inType));
	}
	const AssetManagerData::AssetHolder* holder = list->Find(inName);
	if (holder == nullptr)
	{
		throw std::out_of_range("Cant find AssetHolder for Asset Name: " + inName + "[" + NameOfType(inType) + "]");
	}
	return holder->m_AssetFiles[GetAssetFileIndexByQuality(*holder, inQuality)];
}

void AssetManager::ThrowOtherType(const AssetFileKey& inKey)
{
	throw std::logic_error("Asset " + inKey.FileName + " is already loading as another type");
}

AssetManager::Request AssetManager::FindRequest(const std::vector<Request>& inRequests, const AssetFileKey& inKey)
{
	const auto found = std::find_if(inRequests.begin(), inRequests.end(),
	                                [&](const Request& inRequest) { return inRequest->Key() == inKey; });
	return found != inRequests.end() ? *found : nullptr;
}

std::vector<AssetManager::Request>
AssetManager::LoadDependencies(EngineAssetType inStore, const std::vector<AssetManagerData::Dependency>& inDependencies,
                               Priority inPriority)
{
	std::vector<Request> requests;
	for (std::size_t i = 0; i < inDependencies.size() && inStore == EngineAssetType::AssetBundle; ++i)
	{
		const AssetFileKey key{inStore, inDependencies[i].m_AssetType, inDependencies[i].m_AssetName};
		Request request = FindRequest(m_LoadRequests, key);
		if (request == nullptr)
		{
			request = FindRequest(m_LoadedRequests, key);
		}
		else if (inPriority < request->GetPriority() && request != m_Loading.lock())
		{
			// A dependency has to be loaded before the requests that need it.
			std::erase(m_LoadRequests, request);
			request->SetPriority(inPriority);
			InsertByPriority(request);
		}
		if (request == nullptr)
		{
			request =
			    std::make_shared<AssetLoadRequest<engine::AssetBundle>>(key, inPriority, *this, FinishedCallback());
			AddRequest(request);
		}
		requests.push_back(request);
	}
	return requests;
}

AssetLoadRequestBase::OnLoadingRequestFinished AssetManager::FinishedCallback()
{
	return {this, &AssetManager::HandleLoadingRequestFinished};
}

void AssetManager::InsertByPriority(const Request& inRequest)
{
	const auto place = std::find_if(m_LoadRequests.begin(), m_LoadRequests.end(), [&](const Request& inWaiting) {
		return inWaiting->GetPriority() > inRequest->GetPriority();
	});
	m_LoadRequests.insert(place, inRequest);
}

void AssetManager::AddRequest(const Request& inRequest)
{
	InsertByPriority(inRequest);
	if (m_LoadRequests.size() == 1)
	{
		StartLoading(inRequest);
	}
}

void AssetManager::StartLoading(const Request& inRequest)
{
	m_Loading = inRequest;
	inRequest->StartLoading();
}

void AssetManager::HandleLoadingRequestFinished(const AssetFileKey& inKey, bool)
{
	std::erase_if(m_LoadedRequests, [](const Request& inRequest) { return inRequest->RefCount() < 1; });
	RemoveRequest(inKey);
	if (!m_LoadRequests.empty())
	{
		StartTask(StartLoadingOneFrameDelayed());
	}
}

void AssetManager::RemoveRequest(const AssetFileKey& inKey)
{
	const Request request = FindRequest(m_LoadRequests, inKey);
	if (request == nullptr)
	{
		engine::Log::Error("Invalid request name: " + inKey.FileName);
		return;
	}
	std::erase(m_LoadRequests, request);
	if (request->RefCount() > 0)
	{
		m_LoadedRequests.push_back(request);
	}
}

engine::Task AssetManager::StartLoadingOneFrameDelayed()
{
	co_await engine::NextFrame();
	if (m_LoadRequests.empty())
	{
		co_return;
	}
	const Request next = m_LoadRequests.front();
	if (m_CurrentThreadPriority == engine::LoadPriority::High && next->GetPriority() == Priority::Low)
	{
		m_CurrentThreadPriority = engine::LoadPriority::Low;
	}
	StartLoading(next);
}

} // namespace Fetchwell::AssetLoading
