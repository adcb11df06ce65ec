/*
 * Formats plug-in definitions and error records as bracketed, labelled text.
 */
#include "ads/hub/HubRecords.h"

// The slot labelled pluginId shows m_PluginParam, and pluginType shows m_PluginName.
std::string PluginDefine::ToString() const {
  return Format("[PluginDefine pluginId({0}), pluginType({1}), pluginVersion({2}))]",
                {m_PluginParam, m_PluginName, m_PluginVersion});
}

std::string SDKError::ToString() const {
  return Format("[SDKPluginError err({0}), channelErrno({1}), errmsg({2})]", {err, channelErrno, errmsg});
}
