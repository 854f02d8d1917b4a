#pragma once

#include "core/MonoSingleton.h"

class PropertyList;
namespace Server {
struct CustomerServicesData;
}

/// By which group customer service counts the player to, as the server told last.
class CustomerServicesDataState : public MonoSingleton<CustomerServicesDataState> {
 public:
  std::int32_t Segment = 0;

 protected:
  void OnCreate() override;

 private:
  void OnCustomerServicesData(const Server::CustomerServicesData& data);
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);
};
