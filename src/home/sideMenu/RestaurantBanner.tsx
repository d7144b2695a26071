/*
 * Draws the restaurant's logo at the foot of the side menu. Collapsed, the logo is all there is
 * and it can't be pressed; open, the name and the edit label beside it form one button to the
 * details section.
 */
import { Image, StyleSheet } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { Colors, isTablet, touch, u } from '../../common/theme'
import { getCompleteImageUrl } from '../../platform/images'
import { showSection, useActions, useAppDispatch, useAppSelector } from '../../store'
import { MyAppText, Row, Touchable, useString } from '../../ui'

/** Whose menu this is; opened, it leads to the restaurant's details in the back office. */
export function RestaurantBanner({ isClose }: { isClose: boolean }) {
  const string = useString()
  const dispatch = useAppDispatch()
  const { setCollapsed } = useActions()
  // Name and logo are selected one by one: the restaurant's record is often replaced by a new one,
  // and selecting the whole record would redraw the banner each time.
  const restaurantName = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.name)
  const logo = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.logo)
  // An empty result leaves the picture without a source, while the style keeps its place.
  const logoUri = getCompleteImageUrl(AppConstants.krestaurantImage, logo)
  const edit = () => {
    showSection(dispatch, 'Edit Restaurant Details')
    // On a phone the open menu would cover the page.
    if (!isTablet) setCollapsed(true)
  }
  return (
    <Row gap={12} style={styles.banner}>
      <Image source={logoUri ? { uri: logoUri } : undefined} style={styles.logo} />
      {!isClose && (
        <Touchable onPress={edit} style={styles.link}>
          <MyAppText truncate={20} numberOfLines={1} size={16} weight="bold" tone="ink">
            {restaurantName}
          </MyAppText>
          <MyAppText size={12} weight="medium" tone="blue">
            {string('editRestaurantDetails')}
          </MyAppText>
        </Touchable>
      )}
    </Row>
  )
}

/**
 * The logo sits in the middle of the collapsed menu, which is 80 wide: 20 of padding, 40 of logo,
 * 20 left over.
 */
const styles = StyleSheet.create({
  banner: {
    height: touch(66),
    paddingLeft: u(20),
    borderTopWidth: 1,
    borderTopColor: Colors.line,
    backgroundColor: Colors.mist,
  },
  logo: { width: u(40), height: u(40), borderRadius: 999 },
  link: { flex: 1, alignSelf: 'stretch', justifyContent: 'center' },
})
