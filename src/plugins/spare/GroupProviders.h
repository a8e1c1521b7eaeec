#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "plugins/IAdsProvider.h"
#include "plugins/spare/PluginMessages.h"

// Several services of one kind, asked as if they were one. They belong to somebody else.
template <class Provider>
class GroupServiceProvider {
public:
    void AddService(Provider& provider) {
        if (std::ranges::find(m_AllService_, &provider) == m_AllService_.end())
            m_AllService_.push_back(&provider);
    }
    // The last one goes first, and none stays.
    void DisposePlugin(const std::string& pluginId) {
        for (; !m_AllService_.empty(); m_AllService_.pop_back())
            m_AllService_.back()->DisposePlugin(pluginId);
    }
    // A line for each.
    std::string ToString() const {
        std::string text = "{\n";
        for (const Provider* provider : m_AllService_)
            text += "\t" + provider->m_PluginDefine.ToString() + "\n";
        return text + "}\n";
    }

protected:
    std::vector<Provider*> m_AllService_;
};

// The first that has an advertisement shows it.
class GroupAdsProvider : public GroupServiceProvider<IAdsProvider> {
public:
    bool PlayAds(const AdsUnitDefine& unit);
    bool IsAdsReady(const AdsUnitDefine& unit);
    void PreloadAds(AD_Type type);
};

// Takes the game's log to its makers when something has gone wrong.
class ILogProvider : public IServiceProvider {
public:
    virtual void SendLog(const std::string& logFilePath) = 0;
    virtual void SendErrorReport(const PARAMErrorReport& report) = 0;
};

class GroupLogProvider : public GroupServiceProvider<ILogProvider> {
public:
    void SendLog(const std::string& logFilePath);
    void SendErrorReport(const PARAMErrorReport& report);
};
