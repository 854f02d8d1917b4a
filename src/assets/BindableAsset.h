#pragma once

#include "assets/BundleRegistry.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Content.h"

/// An observable asset that is asked for by its id. It is loaded when somebody next reads the
/// value; its listeners hear of the wish, and again once another asset is there. While its bundle
/// is still to come, the fallback stands in for it.
template <class T>
class BindableAsset : public Bindable<Handle<T>> {
  using Cell = Bindable<Handle<T>>;

 public:
  /// Hears of a successful load: the id that was asked for, and the asset.
  using Loaded = Callback<void(std::int32_t, const Handle<T>&)>;
  using Cell::operator=;

  /// The fallback is shown where the asset can't be had.
  void SetCRC(std::int32_t crc, std::int32_t fallback = 0, Loaded callback = {}) {
    requested_ = crc;
    fallback_ = fallback;
    callback_ = std::move(callback);
    if (requested_ != loaded_) this->MarkChanged();
  }
  /// The id that was last asked for; 0 where it can't be had.
  std::int32_t GetCRC() const { return requested_; }
  /// Whether there is nothing to show now. Loads nothing.
  bool IsNull() const { return !Cell::Value(); }

  const Handle<T>& Value() const override {
    // What was loaded may have gone with its bundle, and a newer one may have come.
    const bool gone = loaded_ != 0 && !this->Stored();
    const bool hasCome = waits_ && !BundleRegistry::WaitsForItsBundle(loaded_);
    if (requested_ != loaded_ || gone || hasCome) const_cast<BindableAsset*>(this)->Load();
    return Cell::Value();
  }

  void SetValue(Handle<T> asset) override {
    requested_ = loaded_ = asset ? CRCUtils::GenerateInt(asset->name) : 0;
    waits_ = false;
    Cell::SetValue(std::move(asset));
  }

 private:
  void Load() {
    const std::int32_t id = requested_;
    Handle<T> asset = BundleRegistry::LoadAsset<T>(id);
    const bool waited = std::exchange(waits_, !asset && BundleRegistry::WaitsForItsBundle(id));
    if (waits_ && !waited) BundleRegistry::TellOnceBundlesHaveCome(*this);
    if (!asset) asset = BundleRegistry::LoadAsset<T>(fallback_);
    loaded_ = requested_ = asset || waits_ ? id : 0;
    if (asset) callback_(id, asset);
    if (asset && requested_ != id) return;  // the callback wants another one
    Cell::SetValue(std::move(asset));
  }

  std::int32_t requested_ = 0, loaded_ = 0, fallback_ = 0;
  bool waits_ = false;  // for the bundle of what was asked for
  Loaded callback_;
};

/// A clone's begins empty: nobody has asked it for anything.
template <class T>
struct Content<BindableAsset<T>> {
  static void Load(BindableAsset<T>&, const ContentValue& value) {
    value.Fail("an asset that the code asks for is not set by content");
  }
  static void Copy(BindableAsset<T>&, const BindableAsset<T>&) {}
};
