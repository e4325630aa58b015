#pragma once

// Opens the shop on one of its tabs.
// STAND-IN: there is no shop yet.
class ShopManager
{
public:
	static void OpenShop_Safes() {}
	static void OpenShop_Gold() {}
	static void OpenShop_Cash() {}
	static void OpenShop_DailyOffers() {}
};
