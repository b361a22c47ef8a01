/*
 * Describes the record to the type system, giving each field a name and a numeric key.
 */
#include "meta/shops/SessionPricelistDto.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void SessionPricelistDto::Describe(engine::TypeBuilder<SessionPricelistDto>& t) {
  t.Field("AuthenticatorChipLevelCoefficient", &SessionPricelistDto::AuthenticatorChipLevelCoefficient).Key(0);
  t.Field("SellToShopDatasJson", &SessionPricelistDto::SellToShopDatasJson).Key(1);
}

}  // namespace meta
