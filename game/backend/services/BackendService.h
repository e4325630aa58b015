#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// What the game asks of its backend. Without one every request fails, and the game lives on its own data.
class BackendService
{
public:
	struct CatalogItem
	{
		std::string ItemId;
		std::string ItemClass;
		std::string CustomData; // JSON; empty for none
	};
	using CatalogCallback = std::function<void(const std::vector<CatalogItem>&)>;
	using TitleDataCallback = std::function<void(const std::map<std::string, std::string>&)>;
	using ErrorCallback = std::function<void(const std::string& inMessage)>;

	virtual ~BackendService() = default;

	// One of the two is called later, on the main thread, never inside this call.
	virtual void GetCatalogItems(const std::string& inCatalogVersion, CatalogCallback inOnSuccess,
	                             ErrorCallback inOnError) = 0;
	// The settings of the whole game, by key; most are JSON.
	virtual void GetTitleData(TitleDataCallback inOnSuccess, ErrorCallback inOnError);

	static BackendService& Current();
	// None takes the present one away.
	static void SetCurrent(std::unique_ptr<BackendService> inService);
};
