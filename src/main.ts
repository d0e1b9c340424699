import './app/polyfills'
import './styles/base.css'
import 'virtual:kit.css'
import './styles/look.css'
import { start } from './app/start'

start()
