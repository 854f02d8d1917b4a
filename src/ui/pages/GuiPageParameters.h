#pragma once

#include <memory>
#include <typeinfo>

/// What a page is to show: any plain record that can be compared.
///
///   struct TileInfoParameters {
///     Coord tile;
///     bool operator==(const TileInfoParameters&) const = default;
///   };
///
/// Whoever opens the page gives it one, and the page asks for it:
/// parameters.As<TileInfoParameters>(). Copies share the record. Empty ones equal each other,
/// records only those of their own type.
class GuiPageParameters {
 public:
  GuiPageParameters() = default;
  template <class T>
  requires(std::is_class_v<T> && !std::is_same_v<T, GuiPageParameters>) GuiPageParameters(T record)
      : record_(std::make_shared<RecordOf<T>>(std::move(record))) {}

  explicit operator bool() const { return record_ != nullptr; }

  /// Null when there are none, or those of another page.
  template <class T>
  T* As() const {
    bool is = record_ && record_->Type() == typeid(T);
    return is ? &static_cast<RecordOf<T>&>(*record_).value : nullptr;
  }

  /// Before a remembered page is shown again. A record that has a `bool Restore()` may bring itself
  /// up to date there, and tells whether it did.
  bool Restore() const { return record_ && record_->Restore(); }

  /// The very same record, not just an equal one.
  bool IsSameAs(const GuiPageParameters& other) const { return record_ == other.record_; }

  friend bool operator==(const GuiPageParameters& a, const GuiPageParameters& b) {
    if (a.record_ == b.record_) return true;
    return a.record_ && b.record_ && a.record_->Type() == b.record_->Type() &&
           a.record_->Equals(*b.record_);
  }

 private:
  struct Record {
    virtual ~Record() = default;
    virtual const std::type_info& Type() const = 0;
    virtual bool Equals(const Record& sameType) const = 0;
    virtual bool Restore() = 0;
  };
  template <class T>
  struct RecordOf : Record {
    explicit RecordOf(T value) : value(std::move(value)) {}
    const std::type_info& Type() const override { return typeid(T); }
    bool Equals(const Record& sameType) const override {
      return value == static_cast<const RecordOf&>(sameType).value;
    }
    bool Restore() override {
      if constexpr (requires { value.Restore(); }) return value.Restore();
      return false;
    }
    T value;
  };

  std::shared_ptr<Record> record_;
};
